import {Component} from 'react';
import {Timers} from '@/components/Timers';
import {showMicrophoneAlert} from '@/lib/permissionsAlert';
import {
  abortRecognition,
  listenToRecognition,
  startRecognition,
  stopRecognition,
} from '@/platform/speechRecognition';

interface Props {
  /** Called with the possible texts for what the user has said so far, the most likely one first. */
  callback?: (texts: string[]) => void;
  /** Called with true when listening starts and with false when it ends. */
  onRunning?: (isRunning: boolean) => void;
}

const LANGUAGE = 'en-US';
const SILENCE_MS = 3000;
/** Delay before listening starts, because an earlier recognition needs a moment to end. */
const START_AFTER_MS = 700;

/** The speech recognition of the assistant's chat. It renders nothing. */
export class AssistantSpeechToText extends Component<Props, {visible: boolean}> {
  state = {visible: false};
  private timers = new Timers<'start'>();
  private stopListening?: () => boolean;
  /** Whether this recognition has started. Events before that still belong to an earlier one. */
  private hasStarted = false;

  componentWillUnmount() {
    this.timers.end();
    this.endRecognition();
  }

  showModal = () => {
    abortRecognition();
    this.show(true);
    this.hasStarted = false;
    const stopListening = listenToRecognition({
      onStart: () => {},
      onVolume: () => {},
      onEnd: () => this.hasStarted && this.hideModal(),
      onRefused: showMicrophoneAlert,
      onTexts: texts => {
        if (this.hasStarted && texts[0]) this.props.callback?.(texts);
      },
    });
    this.stopListening = stopListening;
    this.timers.after(START_AFTER_MS, 'start', () => {
      this.hasStarted = true;
      startRecognition(LANGUAGE, SILENCE_MS, () => this.stopListening === stopListening).catch(() => {
        if (this.stopListening === stopListening) this.hideModal();
      });
    });
  };

  hideModal = () => {
    this.timers.stop('start');
    this.endRecognition();
    if (this.state.visible) this.show(false);
  };

  onClick = () => {
    if (!this.state.visible) this.showModal();
    else if (this.hasStarted) this.stopAfterLastWords();
    else this.hideModal();
  };
  /** Stops listening. The text for the last words still arrives, followed by the "end" event. */
  private stopAfterLastWords() {
    try {
      stopRecognition();
    } catch {
      this.hideModal();
    }
  }
  isRunning = () => this.state.visible;

  private show(visible: boolean) {
    this.setState({visible});
    this.props.onRunning?.(visible);
  }

  /** Ends the recognition, unless another screen has started its own since. */
  private endRecognition() {
    if (this.stopListening?.()) abortRecognition();
    this.stopListening = undefined;
  }

  render() {
    return null;
  }
}
