import {StyleSheet, View} from 'react-native';
import {PieChart} from 'react-native-gifted-charts';
import {Text as SvgText} from 'react-native-svg';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {fontFamily} from '@/platform/fonts';
import {amountOf, chartColor, ChartFrame} from './ChartFrame';

const HEIGHT = 250;
const RADIUS = 110;
const HOLE = 0.58;
/** A thinner slice has no room for its share, which stands with its name as well. */
const LEAST_WRITTEN = 0.07;

const percent = (share: number) => `${Number((share * 100).toFixed(1))} %`;

/** One slice for each entry, beginning at the top. */
export function PieChartTemplateView({piechartPayload}: {piechartPayload?: Fields}) {
  if (!piechartPayload) return null;
  const {elements, pie_type, text} = piechartPayload;
  const entries = (objectsOf<Fields>(elements) ?? []).map(({title, value}, index) => ({
    name: `${textOf(title) ?? ''} ${textOf(value) ?? ''}`,
    amount: Math.max(0, amountOf(value)),
    color: chartColor(index),
  }));
  const total = entries.reduce((sum, {amount}) => sum + amount, 0);
  const shareOf = (amount: number) => (total ? amount / total : 0);
  const slices = entries
    .filter(({amount}) => amount > 0)
    .map(({amount, color}) => ({
      value: amount,
      color,
      pieInnerComponent: () =>
        shareOf(amount) >= LEAST_WRITTEN && (
          <SvgText y={4} textAnchor="middle" fill="white" fontSize={11} fontFamily={fontFamily}>
            {percent(shareOf(amount))}
          </SvgText>
        ),
    }));
  return (
    <ChartFrame
      text={text}
      height={HEIGHT}
      legend={entries.map(({name, amount, color}) => ({
        text: name,
        more: percent(shareOf(amount)),
        mark: <View style={[styles.mark, {backgroundColor: color}]} />,
      }))}
      summary={entries.map(({name, amount}) => `${name}, ${percent(shareOf(amount))}`).join('. ')}
    >
      {() => (
        <View style={styles.middle}>
          {slices.length > 0 && (
            <PieChart
              data={slices}
              radius={RADIUS}
              donut={pie_type === 'donut'}
              innerRadius={pie_type === 'donut' ? RADIUS * HOLE : 0}
              innerCircleColor="#f0f0f0"
              strokeColor="white"
              strokeWidth={slices.length > 1 ? 3 : 0}
              labelsPosition="outward"
              focusOnPress
              toggleFocusOnPress
              extraRadius={5}
              rotatable
            />
          )}
        </View>
      )}
    </ChartFrame>
  );
}

const styles = StyleSheet.create({
  middle: {flex: 1, alignItems: 'center', justifyContent: 'center'},
  mark: {width: 11, height: 11, borderRadius: 6},
});
