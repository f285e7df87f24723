/*
 * Shows a configurable message and turns up to two button configurations into buttons. Build makes
 * the labels and the empty button row once; each Show fills the labels, destroys the old buttons
 * and lets Add create new ones. A tap ends in the local function Answer, which checks the
 * condition of the button, if it has one, before calling its callback. The same condition is kept
 * in _matter and tested about once a second while the popup is open, until AnimateHide clears it.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Add maps Red and Turquoise to their styles; all other values become green.
/// </summary>
public enum ButtonColor { Green = 0, Red = 1, Turquoise = 2 }

/// <summary>
/// The greyed style replaces the colour but leaves the action in place, so the callback can explain
/// why nothing happens.
/// </summary>
public enum ButtonStyle { Normal = 0, GreyedOutButStillTappable = 1 }

public sealed partial class MenuSystems
{
    /// <summary>
    /// The popup is created on first access and the same menu is returned from then on.
    /// </summary>
    public IMenu<GenericMessagePopup> genericMessagePopup => field ??= Create<GenericMessagePopup>();
}

/// <summary>A message or question with up to two texts and two buttons, which can have a price. Long texts scroll. The callbacks of the buttons decide whether the popup closes.</summary>
public sealed class GenericMessagePopup : PanelPopup
{
    public sealed class ButtonConfig
    {
        /// <summary>
        /// When null, a button with a cost shows the price alone, and one without a cost keeps the
        /// standard okay text.
        /// </summary>
        public KalnLocalization.LocalizeCallback? TextLocalize;
        public ButtonColor ButtonColor;
        public ButtonStyle ButtonStyle;
        /// <summary>
        /// The cost is for display. Answer deducts nothing, so OnButtonTapped has to do the paying.
        /// </summary>
        public Cost? ButtonCost;
        public Action? OnButtonTapped;

        /// <summary>Whether the action can't be undone, see <see cref="Irrevocable"/>.</summary>
        public bool IsIrrevocable;

        /// <summary>The condition for the action, see <see cref="AsLongAs"/>.</summary>
        public (Func<bool> IsThere, string OverTerm)? Matter;

        public sealed class Cost
        {
            public ResourceType ResourceType;
            public int ResourceAmount;
        }

        public static ButtonConfig TappableGreenButton(Cost? cost, KalnLocalization.LocalizeCallback? text, Action? onTapped) => Tappable(ButtonColor.Green, cost, text, onTapped);
        public static ButtonConfig TappableTurquoiseButton(Cost? cost, KalnLocalization.LocalizeCallback? text, Action? onTapped) => Tappable(ButtonColor.Turquoise, cost, text, onTapped);
        public static ButtonConfig TappableRedButton(Cost? cost, KalnLocalization.LocalizeCallback? text, Action? onTapped) => Tappable(ButtonColor.Red, cost, text, onTapped);

        /// <summary>
        /// Changes this configuration and returns it, so that calls can be chained.
        /// </summary>
        public ButtonConfig Irrevocably()
        {
            IsIrrevocable = true;
            return this;
        }

        /// <summary>Sets a condition that has to be true until the player answers. If it is not any more, nothing is paid and a message is shown instead.</summary>
        public ButtonConfig AsLongAs(Func<bool> isThere, string overTerm)
        {
            Matter = (isThere, overTerm);
            return this;
        }

        private static ButtonConfig Tappable(ButtonColor color, Cost? cost, KalnLocalization.LocalizeCallback? text, Action? onTapped) =>
            new() { ButtonColor = color, ButtonCost = cost, TextLocalize = text, OnButtonTapped = onTapped };
    }

    private const float MaxTextHeight = 900;
    private const string Turquoise = "button.turquoise";

    private Localize _title = null!, _text1 = null!, _text2 = null!;
    private ScrollRect _scroll = null!;
    private HorizontalLayout _buttons = null!;
    /// <summary>
    /// _lastAnswer holds the action of the button added last: the second one, or the first if it is
    /// alone.
    /// </summary>
    private Action? _onCloseTapped, _lastAnswer;
    private readonly IntervalScheduler _everySecond = new(1);
    private (Func<bool> IsThere, string OverTerm)? _matter;
    /// <summary>
    /// The label colours as built. Show falls back to them, as a label otherwise keeps the colour
    /// of the previous message.
    /// </summary>
    private Color _titleColor, _textColor;

    protected override float Width => 860;
    protected override int Order => 890;

    /// <param name="showCloseButtons">Whether there are buttons to close the popup, together with <paramref name="canCloseSelf"/>. Otherwise the back button presses the only button, or does nothing when there are two.</param>
    public void Show(
        KalnLocalization.LocalizeCallback? titleLocalize, KalnLocalization.LocalizeCallback? text1Localize, KalnLocalization.LocalizeCallback? text2Localize,
        ButtonConfig? button1Config, ButtonConfig? button2Config, Action? onCloseTapped = null, Color? text1Color = null, Color? text2Color = null, Color? titleColor = null,
        bool showCloseButtons = true, bool canCloseSelf = true)
    {
        Fill(_title, titleLocalize, titleColor ?? _titleColor);
        Fill(_text1, text1Localize, text1Color ?? _textColor);
        Fill(_text2, text2Localize, text2Color ?? _textColor);
        // A first text that stands alone, without title or second text, gets its style from
        // MessagePopup. The colour is set after the style so that the caller's choice wins.
        _text1.Label.Style(titleLocalize == null && text2Localize == null ? MessagePopup.StyleOf(_text1.Label) : "body.center").Color = text1Color ?? _textColor;
        // Both flags must be true. If either is false, the close button disappears and
        // onCloseTapped is dropped.
        ShouldCloseOnBackButtonTap = showCloseButtons && canCloseSelf;
        _onCloseTapped = ShouldCloseOnBackButtonTap ? onCloseTapped : null;
        CloseButton.SceneObject.SetActive(ShouldCloseOnBackButtonTap);
        // The children are copied to an array first, as destroying them changes the collection
        // being walked. They must be gone at once, because the search for a single button and the
        // child count below would include them.
        foreach (var button in _buttons.Transform.Cast<Transform>().ToArray()) DestroyNow(button.SceneObject);
        // Without this, a message with no buttons would still run the answer of the previous one.
        _lastAnswer = null;
        foreach (var config in (ReadOnlySpan<ButtonConfig?>)[button1Config, button2Config])
            if (config != null) Add(config);
        // Only a lone button in the turquoise style is marked. A greyed one has the style
        // "button.off", so it doesn't count.
        if (_buttons.GetInChildren<Button>(inactive: true) is [var only] && only.HasStyle(Turquoise)) only.SceneObject.Add<OnlyAnswer>();
        // One condition is watched for the whole popup; if both buttons have one, that of the
        // first is used.
        _matter = button1Config?.Matter ?? button2Config?.Matter;
        _buttons.SceneObject.SetActive(_buttons.Transform.ChildCount > 0);
        AnimateShow();
        // The height depends on the texts, so this has to follow the filling of all labels.
        FitTexts();
    }

    /// <summary>The popup is kept even when memory is short, as it can be needed at any moment.</summary>
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public override void HandleOnCloseTapped()
    {
        if (!ShouldCloseOnBackButtonTap) return;
        // The callback is taken out and cleared before hiding, so a second tap can't call it
        // again. It runs last, so that a callback which shows this popup anew isn't undone by
        // AnimateHide.
        var onClose = _onCloseTapped;
        _onCloseTapped = null;
        AnimateHide();
        onClose?.Invoke();
    }

    /// <summary>Presses the last button, which mostly agrees.</summary>
    public void HandleOnButton2Tapped() => _lastAnswer?.Invoke();

    public override void AnimateHide()
    {
        // Once the popup is closing, a condition that fails must not bring up a message any more.
        _matter = null;
        base.AnimateHide();
    }

    protected override void OnFrame()
    {
        if (_matter != null && !IsHidden() && _everySecond.IsScheduled()) TellWhetherOver();
    }

    /// <summary>
    /// Returns true if the condition has failed and the player was told, which means the action
    /// must not run. With no condition, or one that still holds, it returns false and does nothing.
    /// </summary>
    private bool TellWhetherOver()
    {
        if (_matter is not { } matter || matter.IsThere()) return false;
        ViewCommandExecutor.ShowSimpleMessagePopup(matter.OverTerm);
        Menus.Refresh();
        return true;
    }

    protected override void Build()
    {
        _title = Label("title.center", Body);
        var list = Scroll(Body, spacing: 24);
        _scroll = list.Transform.Parent!.Get<ScrollRect>()!;
        (_text1, _text2) = (Label("body.center", list), Label("body.center", list));
        _buttons = Row(Body, 24);
        _buttons.ExpandWidth = true;
        (_titleColor, _textColor) = (_title.Label.Color, _text1.Label.Color);
    }

    private static Localize Label(string style, EngineObject parent) => Text("", style, parent).SceneObject.Add<Localize>();

    /// <summary>
    /// A null text hides its label, so that nothing of an earlier message remains visible.
    /// </summary>
    private static void Fill(Localize label, KalnLocalization.LocalizeCallback? localize, Color color)
    {
        label.SceneObject.SetActive(localize != null);
        label.Label.Color = color;
        localize?.Invoke(label);
    }

    /// <summary>Makes the popup as high as its texts, up to a limit.</summary>
    private void FitTexts()
    {
        // Texts beyond 900 units scroll. The list then returns to the top, as an earlier message
        // may have left it scrolled down.
        _scroll.FitHeight(MaxTextHeight);
        _scroll.ScrollToTop();
    }

    private void Add(ButtonConfig config)
    {
        // Greyed out takes precedence over the colour: a red button that is greyed gets
        // "button.off", not "button.danger".
        var style = config.ButtonStyle == ButtonStyle.GreyedOutButStillTappable ? "button.off"
            : config.ButtonColor switch { ButtonColor.Red => "button.danger", ButtonColor.Turquoise => Turquoise, _ => "button.green" };
        _lastAnswer = Answer;
        var button = Act("UI/UI_Message_Popup_Button_Okay", style, _buttons, OnceRead(Answer));
        button.SceneObject.Add<GreenAsGold>();
        // A button with a price counts as irrevocable even if the configuration doesn't say so.
        if (config.IsIrrevocable || config.ButtonCost != null) button.SceneObject.Add<Irrevocable>();
        if (config.ButtonCost is { } cost)
        {
            // The label is fetched before the price row is added, as the amount is a further text
            // inside the button.
            var label = button.GetInChildren<TextLabel>(inactive: true)[0];
            if (config.TextLocalize == null) DestroyNow(label.SceneObject);
            var price = Row(button, 8, "pill.low");
            price.Padding = new(14, 18, 6, 6);
            var (sign, color) = RewardWidget.SignOf(cost.ResourceType);
            (var image, button.Get<HorizontalLayout>()!.ExpandWidth) = (Sign("coin", "gold", price, 40), false);
            (image.Sprite, image.Color) = (sign, color);
            var amount = Text(Numbers.Write(cost.ResourceAmount), "number", price);
            // An amount the player can't afford is only coloured differently. The button still
            // works, so the callback has to handle the shortage.
            if (!Menus.Player.resourceProgression.HasResourceAmount(cost.ResourceType, cost.ResourceAmount)) amount.In("enemy+35");
        }
        if (config.TextLocalize != null) config.TextLocalize(button.GetInChildren<Localize>(inactive: true)[0]);

        void Answer()
        {
            // Tests the condition again at the tap, as it may have failed since the last check a
            // moment ago. A button without its own condition skips this, so declining works even
            // when the offer is over.
            if (config.Matter == null || !TellWhetherOver()) config.OnButtonTapped?.Invoke();
        }
    }
}
