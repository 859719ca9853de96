export const ja = {
  title: 'こんにちは。Zolva サンプルアプリをご利用いただけます',
  login: {
    'alt-text': {
      logo: 'Zolva アプリケーションのロゴ。',
      person: '門を開ける人のイラスト。',
    },
    title: '<0>。</0>以上のもの<2>助</2>.',
    'email-placeholder': '登録したアドレス',
    'submit-button': '次へ',
    'forget-text': 'パスワードをお忘れの方はこちら',
    terms: 'ご利用条件',
    'terms-lg': 'クリックし、同意するには、<1>利用規約</1>、<3>プライバシーポリシー</3>',
    'g-suite':
      'ログインきるようにしGSuiteユーザーをクリックしてください。サインインボタンでログインを使用します。',
    'o-365':
      'ログインきるようにしOffice365のユーザーをクリックしてください。サインインボタンでログインを使用Office365.',
    limitation: 'み<1/>Google&<3/>Office365',
  },
};
