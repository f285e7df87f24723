/*
 * Shows the attempts at campaign battles as a number with a line of text, and tells buttons
 * whether an attempt can be spent. Create builds the strip, Init supplies the tooltip manager, and
 * Show stores the progression that the other methods read. RefreshTokens runs from Show and then
 * regularly from OnFixedStep, so the countdown moves on without further calls.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows how many attempts are left today, or when new ones come.</summary>
public sealed partial class CampaignTokens : Behaviour
{
    private const int StepsBetweenRefreshes = 60;

    internal TextLabel tokenAmount = null!;
    internal Localize tokensLeft = null!;
    private ICampaignTokenProgression? _campaignTokenProgression;
    private ITooltipManager? _tooltipManager;
    private Action<Localize, Localize, int> _explain = null!;
    private int _counter;

    public void Init(ITooltipManager? tooltipManager) => _tooltipManager = tooltipManager;

    /// <param name="campaignTokenProgression">Null hides the widget.</param>
    /// <param name="explain">Explains an attempt, given how many there are each day; null for the usual text.</param>
    public void Show(ICampaignTokenProgression? campaignTokenProgression, Action<Localize, Localize, int>? explain = null)
    {
        (_campaignTokenProgression, _explain) = (campaignTokenProgression, explain ?? KalnLocalization.Tooltips.CampaignTokens);
        SceneObject.SetActive(campaignTokenProgression != null);
        RefreshTokens();
    }

    /// <summary>
    /// Without a progression this compares null with false and gives true, so a hidden widget
    /// blocks nothing. Only a progression that cannot spend the default amount gives false.
    /// </summary>
    public bool HasAttempt => _campaignTokenProgression?.CanSpendDefaultAmount() != false;

    /// <summary>Makes a button depend on the attempts: without one it is grey, and a tap tells why.</summary>
    public void Guard(CostButton button, string style)
    {
        button.Look(style, () => HasAttempt);
        // The progression is read only when HasAttempt is false, which cannot happen while it is
        // null.
        button.TellWhyNot(() => HasAttempt ? null : ShowCampaignBattlePreviewPopupCommand.WhyNoAttempt(_campaignTokenProgression!.IsLastDay(forRaids: true)));
    }

    public void RefreshTokens()
    {
        if (_campaignTokenProgression is not { } tokens) return;
        tokenAmount.Text = $"{tokens.GetCurrentAmount()}";
        // The order decides what the player reads: attempts that are left count even on the last
        // day, and the countdown appears only if a reset is still to come.
        if (tokens.CanSpendDefaultAmount()) KalnLocalization.Ui.CampaignBattleToken_AmountLeft(tokensLeft, tokens.GetCurrentAmount());
        else if (tokens.IsLastDay(forRaids: true)) tokensLeft.Term = "CampaignEvents/Ce_Attempts_LastDay";
        else KalnLocalization.Ui.CampaignBattleToken_Timer(tokensLeft, TimeStringUtil.GetPrimaryTimeLeft(tokens.TimeUntilNextReset()));
    }

    public void HandleOnCampaignTokensTapped(SceneObject tooltipAnchor)
    {
        var all = _campaignTokenProgression!.GetMaxAmount();
        _tooltipManager?.ShowTitleDescription(tooltipAnchor, ArrowPosition.Down, (title, description) => _explain(title, description, all));
    }

    public static CampaignTokens Create(EngineObject parent, float width)
    {
        var strip = Shape.New<Image>("CampaignTokens", "row", parent).Size(width, 68);
        strip.RaycastTarget = true;
        Sign("again", "gold", strip, Align.MiddleLeft, 18, 0, 42);
        var it = strip.SceneObject.Add<CampaignTokens>();
        it.tokenAmount = Text("", "number", strip, Align.MiddleLeft, 74, 0, 80, 46);
        it.tokensLeft = LabelExtensions.Term("Left", "body", strip, Align.MiddleLeft, 112, 0, width - 180, 46, Align.MiddleLeft);
        strip.Tell(() => it.HandleOnCampaignTokensTapped(strip.SceneObject));
        return it;
    }

    protected override void OnFixedStep()
    {
        // The counter rises before the test, so the first regular refresh comes at step 60 and the
        // next at 120.
        if (++_counter % StepsBetweenRefreshes == 0) RefreshTokens();
    }
}
