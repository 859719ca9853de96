import {useState} from 'react';
import {View} from 'react-native';
import {BadgeCountView} from '@/components/BadgeCountView';
import {EmptyStateView} from '@/components/EmptyStateView';
import {Icon} from '@/components/Icon';
import {ZolvaCheckBox} from '@/components/ZolvaCheckBox';
import {LabeledToggleRow, ZolvaToggleSwitch} from '@/components/ZolvaToggleSwitch';
import {Sample, Samples} from './Samples';

export function ControlSamples() {
  const [isOn, setOn] = useState(true);
  return (
    <Samples>
      {[
        {badgeCount: 3},
        {badgeCount: 150},
        {badgeCount: 150, isCountLimit: true},
        {badgeCount: 5, isShowDot: true},
      ].map(badge => (
        <Sample key={JSON.stringify(badge)} name={JSON.stringify(badge)}>
          <View style={{marginTop: 14}}>
            <Icon name="Messages" size={24} />
            <BadgeCountView {...badge} />
          </View>
        </Sample>
      ))}
      <Sample name="check box">
        <ZolvaCheckBox accessibilityLabel="Sample" />
      </Sample>
      <Sample name="checked">
        <ZolvaCheckBox isChecked accessibilityLabel="Checked sample" />
      </Sample>
      <Sample name="on">
        <ZolvaToggleSwitch isToggleOn={isOn} onChange={setOn} />
      </Sample>
      <Sample name="off">
        <ZolvaToggleSwitch isToggleOn={!isOn} onChange={wish => setOn(!wish)} />
      </Sample>
      <View style={{width: '100%'}}>
        <LabeledToggleRow label="Do not disturb" isToggleOn={isOn} onChange={setOn} />
      </View>
    </Samples>
  );
}

const KINDS = ['messages', 'starred', 'mentions', 'home', 'workspaces', 'chat', 'search', 'mute', 'unread'];

export const EmptyStateSamples = () => (
  <>
    <EmptyStateView name="files" isSvg />
    {KINDS.map(name => (
      <EmptyStateView key={name} name={name} />
    ))}
  </>
);
