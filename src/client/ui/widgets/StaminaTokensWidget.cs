using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows how many battle tokens of a mode the player has, and when the next one comes.</summary>
public sealed partial class StaminaTokensWidget : Behaviour
{
    private const int StepsBetweenRefreshes = 30, LineOffset = 15;
    private const float Quarter = 0.25f;

    /// <summary>Messages about the tokens point at this object.</summary>
    internal ImageDisabler ButtonImageDisabler = null!;
    internal TextLabel Amount = null!, TimeLeft = null!;

    /// <summary>The name of the tokens, above the time until the next one.</summary>
    internal RectTransform Words = null!;
    private ATokenWidgetVisuals _visuals = null!;
    private RadialFillupImage _next = null!;
    private TextLabel _name = null!;
    private IAbstractStaminaProgression? _tokens;
    private int _steps;
    private bool _isFilling;

    public void Init(IAbstractStaminaProgression? tokens, ITooltipManager? tooltipManager)
    {
        _tokens = tokens;
        _visuals.Init(tooltipManager, tokens);
    }

    public void Show()
    {
        SceneObject.SetActive(_tokens != null);
        _isFilling = false;
        ShowBattleTokens();
    }

    public void Hide() => SceneObject.SetActive(false);

    /// <param name="visuals">The look of the mode's tokens.</param>
    public static StaminaTokensWidget Create(EngineObject parent, float width, ATokenWidgetVisuals visuals)
    {
        var strip = Shape.New<Image>("Tokens", "row", parent).Size(width, 68);
        strip.RaycastTarget = true;
        var it = strip.SceneObject.Add<StaminaTokensWidget>();
        it._visuals = visuals;
        Sign((visuals.Sign.Sprite, Theme.Color("muted-40")), strip, Align.MiddleLeft, 12, 0, 54);
        it._next = Sign(visuals.Sign, strip, Align.MiddleLeft, 12, 0, 54).SceneObject.Add<RadialFillupImage>();
        it.Amount = Text("", "number", strip, Align.MiddleLeft, 74, 0, 200, 46);
        it.Words = At(Shape.New<RectTransform>("Words", "", strip), Align.MiddleRight, -20, 0, 420, 68);
        it._name = Text(visuals.NameTerm, "caption", it.Words, Align.MiddleRight, 0, 0, 420, 32, Align.MiddleRight).In("text");
        it.TimeLeft = Text("", "caption", it.Words, Align.MiddleRight, 0, -LineOffset, 420, 32, Align.MiddleRight);
        it.ButtonImageDisabler = strip.SceneObject.Add<ImageDisabler>();
        strip.SceneObject.Add<Button>().Clicked.Add(() => visuals.HandleOnBattleTokensTapped(strip.SceneObject));
        strip.TellAtRest(() => visuals.HandleOnBattleTokensTapped(strip.SceneObject));
        return it;
    }

    protected override void OnFixedStep()
    {
        if (++_steps % StepsBetweenRefreshes == 0) ShowBattleTokens();
    }

    /// <summary>Updates the amount of tokens and the time until the next one.</summary>
    public void ShowBattleTokens()
    {
        if (_tokens == null) return;
        var isRegenerating = EventTokens.IsNextComing(_tokens);
        // With any token the icon is full. Without one it fills in quarters until the next token comes.
        var isFilling = _tokens.GetCurrentAmount() == 0 && isRegenerating && SceneObject.ActiveInHierarchy;
        if (!isFilling) _next.SetFill(_tokens.GetCurrentAmount() > 0 ? 1 : 0, Quarter);
        else if (!_isFilling)
            _next.SetFillOverTime(
                MathF.Max(_visuals.MinTokenFill(), (float)_tokens.TimeCurrentIncreaseStarted().TotalSeconds / _tokens.GetConfiguredStaminaRegenerationTime()), 1,
                (float)_tokens.TimeUntilNextIncrease().TotalSeconds);
        _isFilling = isFilling;
        Amount.Text = _visuals.ShowAmountText() ? KalnLocalization.Ui.StaminaTokens_Amount(_tokens.GetCurrentAmount(), _tokens.GetMaxAmount()) : "";
        TimeLeft.Text = isRegenerating ? HudTexts.Get("UI/BattleTokens_Next", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(_tokens.TimeUntilNextIncrease()))) : "";
        _name.RectTransform.AnchoredPosition = new(0, isRegenerating ? LineOffset : 0);
    }

    /// <summary>The tokens may have been set while the widget was hidden.</summary>
    protected override void OnEnabled() => ShowBattleTokens();

    /// <summary>The filling stops while the widget is hidden, and has to be started again.</summary>
    protected override void OnDisabled() => _isFilling = false;
}

/// <summary>Shows the tokens of a live event. It is hidden for an event without any.</summary>
public sealed partial class LiveEventStaminaTokensWidget : Behaviour
{
    internal StaminaTokensWidget StaminaTokensWidget = null!;
    private ILiveEventsStaminaProgression? _liveEventsStamina;
    private ITooltipManager _tooltipManager = null!;

    public void Init(ILiveEventsStaminaProgression liveEventsStamina, ITooltipManager? tooltipManager) =>
        (_liveEventsStamina, _tooltipManager) = (liveEventsStamina, tooltipManager!);

    public void Show(LiveEventId liveEventId)
    {
        StaminaTokensWidget.Init(_liveEventsStamina?.GetStaminaProgression(liveEventId), _tooltipManager);
        StaminaTokensWidget.Show();
    }

    public void Hide() => StaminaTokensWidget.Hide();
}
