import {useState} from 'react';
import {Animated, View, type ImageSourcePropType, type ImageStyle, type StyleProp} from 'react-native';

interface Props {
  source: ImageSourcePropType;
  /** A picture to show meanwhile, in place of the coloured box. */
  placeholderSource?: ImageSourcePropType;
  placeholderColor?: string;
  style?: StyleProp<ImageStyle>;
}

/** A picture that takes over from its placeholder once it has loaded. */
export function AnimatedPlaceholderImage({
  source,
  placeholderSource,
  placeholderColor = '#90a4ae',
  style,
}: Props) {
  const [hasPlaceholder, setHasPlaceholder] = useState(true);
  const [{image, placeholder, size}] = useState(() => ({
    image: new Animated.Value(placeholderSource ? 1 : 0),
    placeholder: new Animated.Value(1),
    size: new Animated.Value(1),
  }));
  const to = (value: Animated.Value, toValue: number, duration: number, delay = 0) =>
    Animated.timing(value, {toValue, duration, delay, useNativeDriver: true});
  const takeOver = () =>
    Animated.parallel([
      Animated.sequence([
        Animated.parallel([to(placeholder, 0.66, 100), to(size, 0.7, 100)]),
        Animated.parallel([to(placeholder, 0, 200), to(size, 1.2, 200)]),
      ]),
      to(image, 1, 300, 200),
    ]).start(() => setHasPlaceholder(false));

  const above = {position: 'absolute', opacity: placeholder} as const;
  return (
    <View>
      <Animated.Image
        source={source}
        resizeMode="contain"
        onLoad={takeOver}
        style={[style, {opacity: image}]}
      />
      {hasPlaceholder &&
        (placeholderSource ? (
          <Animated.Image source={placeholderSource} style={[style, above]} />
        ) : (
          <Animated.View
            style={[style as object, above, {backgroundColor: placeholderColor, transform: [{scale: size}]}]}
          />
        ))}
    </View>
  );
}
