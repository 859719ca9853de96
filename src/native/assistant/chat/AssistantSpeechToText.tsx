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
  /** Receives what was understood so far, the likeliest text first. */
  callback?: (texts: string[]) => void;
  /** Told whenever it begins or ends to listen, for the button that shows it. */
  onRunning?: (isRunning: boolean) => void;
}

const LANGUAGE = 'en-US';
const SILENCE_MS = 3000;
/** An earlier recognition needs a moment to end. */
const START_AFTER_MS = 700;

/** Listens for the assistant's chat, which shows the words in its composer. */
export class AssistantSpeechToText extends Component<Props, {visible: boolean}> {
  state = {visible: false};
  private timers = new Timers<'start'>();
  private stopListening?: () => boolean;
  /** Before that, the end of an earlier recognition may still be told. */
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
    else if (this.hasStarted) this.finish();
    else this.hideModal();
  };
  /** What was said last is still being understood: it comes before the end does. */
  private finish() {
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

  /** Leaves alone what another screen has started since. */
  private endRecognition() {
    if (this.stopListening?.()) abortRecognition();
    this.stopListening = undefined;
  }

  render() {
    return null;
  }
}
