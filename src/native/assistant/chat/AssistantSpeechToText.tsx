import {Component} from 'react';
import {Timers} from '@/components/Timers';
import {showMicrophoneAlert} from '@/lib/permissionsAlert';
import {abortRecognition, listenToRecognition, startRecognition} from '@/platform/speechRecognition';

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

  componentWillUnmount() {
    this.timers.end();
    this.endRecognition();
  }

  showModal = () => {
    abortRecognition();
    this.show(true);
    let hasStarted = false;
    // The end of the recognition before it is not the end of this one.
    const end = () => hasStarted && this.hideModal();
    const stopListening = listenToRecognition({
      onStart: () => {},
      onVolume: () => {},
      onEnd: end,
      onRefused: showMicrophoneAlert,
      onTexts: texts => {
        if (hasStarted && texts[0]) this.props.callback?.(texts);
      },
    });
    this.stopListening = stopListening;
    this.timers.after(START_AFTER_MS, 'start', () => {
      hasStarted = true;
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

  onClick = () => (this.state.visible ? this.hideModal() : this.showModal());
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
