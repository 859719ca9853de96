import {useEffect, type ReactNode} from 'react';
import {AccessibilityInfo, Text as PlatformText, type TextProps as PlatformTextProps} from 'react-native';
import {useTranslation} from 'react-i18next';
import '@/i18n';
import {shownPart} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {isWeb} from '@/platform/flags';
import {fontFamily} from '@/platform/fonts';

export {fontFamily};

export interface TextProps extends PlatformTextProps {
  /** Whether the children are a translation key. */
  translate?: boolean;
  ref?: React.Ref<React.ComponentRef<typeof PlatformText>>;
}

const shownParts = (children: ReactNode, lines?: number): ReactNode =>
  typeof children === 'string'
    ? shownPart(children, lines)
    : Array.isArray(children)
      ? children.map(child => shownParts(child, lines))
      : children;

const base = {fontFamily, fontSize: normalize(13), fontStyle: 'normal'} as const;

/** The text component of all screens. */
export function Text({translate = false, ...props}: TextProps) {
  if (translate) return <TranslatedText {...props} />;
  if (props.accessibilityLiveRegion && !isWeb) return <SpokenText {...props} />;
  return (
    <PlatformText {...props} style={[base, props.style]}>
      {shownParts(props.children, props.numberOfLines)}
    </PlatformText>
  );
}

/**
 * Lets screen readers speak a text as soon as it appears or changes. `accessibilityLiveRegion` isn't enough:
 * iOS doesn't know it, and Android speaks only changes of a text that was already there.
 */
function SpokenText({accessibilityLiveRegion: _, ...props}: TextProps) {
  const text = [props.children].flat().join('');
  useEffect(() => AccessibilityInfo.announceForAccessibilityWithOptions(text, {queue: true}), [text]);
  return <Text {...props} />;
}

/** A separate component, so that only translated texts render again when the language changes. */
function TranslatedText({children, ...props}: TextProps) {
  const {t} = useTranslation();
  return <Text {...props}>{typeof children === 'string' ? t(children) : children}</Text>;
}
