import type {ReactNode} from 'react';
import {Text as PlatformText, type TextProps as PlatformTextProps} from 'react-native';
import {useTranslation} from 'react-i18next';
import '@/i18n';
import {shownPart} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {fontFamily} from '@/platform/fonts';

export {fontFamily};

export interface TextProps extends PlatformTextProps {
  /** The content is a translation key. */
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

/** The text element of every screen. */
export function Text({translate = false, ...props}: TextProps) {
  return translate ? (
    <TranslatedText {...props} />
  ) : (
    <PlatformText {...props} style={[base, props.style]}>
      {shownParts(props.children, props.numberOfLines)}
    </PlatformText>
  );
}

/** Apart from `Text`, so that only translated texts listen for a change of language. */
function TranslatedText({children, ...props}: TextProps) {
  const {t} = useTranslation();
  return <Text {...props}>{typeof children === 'string' ? t(children) : children}</Text>;
}
