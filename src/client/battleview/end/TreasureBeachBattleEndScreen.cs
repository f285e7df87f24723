/*
 * Shows the result of one attempt at a treasure beach battle, with the progress made, the XP of
 * the heroes and the loot. Init must come before Show, as it supplies the token progression and
 * the widgets' services. Show fills everything in and enters the first of five states; each
 * state's callback enters the next, from the opening through progress bar, XP and loot to the
 * buttons. If progress is left in the battle, the screen also offers another attempt, which is
 * paid with a token.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// One type for each step, because the states are registered in Build and fetched again by type.
/// </summary>
public sealed class TreasureBeach_State_1_Open : OpenState;
public sealed class TreasureBeach_State_2_UpdateProgressBar : BarState;
public sealed class TreasureBeach_State_3_UpdateXp : UpdateXpState;
public sealed class TreasureBeach_State_4_ShowLoot : LootState;
public sealed class TreasureBeach_State_5_ShowButtons : ButtonsState;

/// <summary>The result of a battle on the treasure beach, where a battle continues over several attempts.</summary>
public sealed class TreasureBeachBattleEndScreen : ModeEndScreen
{
    internal Localize Title = null!, Subtitle = null!;
    internal ProgressBarWithDamageCounter HealthBar = null!;
    internal StaminaTokensWidget StaminaTokensWidget = null!;
    internal SceneObject StaminaTokensWidgetContainer = null!;
    private IAbstractStaminaProgression _tokenProgression = null!;
    /// <summary>
    /// Copied from the result in Show, since the progress bar is only animated later, in the second
    /// state. Progress counts down: the value after the battle is subtracted from the one at its
    /// start.
    /// </summary>
    private int _fullProgress, _progressAtStartOfBattle, _progressAfterBattle;

    protected override string NothingWonTerm => "UI/TreasureBeach_BES_NoLoot";
    protected override string LevelUpTextureName => "TreasureBeachBattleEndLevelUpEffect";

    public void Init(
        IAbstractStaminaProgression tokenProgression, IFeatureUnlocker? featureUnlocker, ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent,
        IBattlePassProgression? battlePass)
    {
        // Build must have run already, as the bar and the token widget initialised below are
        // created there.
        _tokenProgression = tokenProgression;
        HealthBar.Init(TooltipManager);
        StaminaTokensWidget.Init(tokenProgression, TooltipManager);
        InitMode(GuiId.TreasureBeachBattleEndScreen, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    public void Show(
        TreasureBeachEndResult endResult, IEnumerable<UnitEndResult> unitResults, Action onScreenClosed, Action onRetry, List<AModifier>? modifiers)
    {
        // Comes before heroes and loot are filled in, so that the screen starts afresh for this
        // result.
        Begin(onScreenClosed, onRetry);
        (_fullProgress, _progressAtStartOfBattle, _progressAfterBattle) = (endResult.fullProgress, endResult.progressAtStartOfBattle, endResult.progressAfterBattle);
        ShowHeroes(unitResults, modifiers);
        ShowLoot(endResult.Rewards.ForAnyOutcome());
        var hasProgressLeft = endResult.Status == TreasureBeachEndResult.TreasureBeachStatus.BattleHasProgressLeft;
        StaminaTokensWidgetContainer.SetActive(hasProgressLeft);
        // The token widget is refreshed only when its container is visible.
        if (hasProgressLeft) StaminaTokensWidget.Show();
        // After a completed battle the next one is started on the screen of the beach instead.
        OfferNextBattle(hasProgressLeft);
        ShowRelevantLiveEvents(GameMode.TreasureBeach, hasPassPoints: endResult.IsWon);
        Show();
        KalnLocalization.TreasureBeach.TierTitle(Title, endResult.TierIndex);
        KalnLocalization.TreasureBeach.BattleEndScreenSubtitle(Subtitle, endResult.Status);
        // Shows the bar as it stood when the battle began. The second state then calls
        // ShowProgress again with the real difference.
        ShowProgress(0);
        State_1_Open();
        // The outcome passed on is true whatever the status, so an attempt that leaves progress is
        // not concluded as a defeat.
        Conclude(true, unitResults);
    }

    public void HandleOnRetryTapped()
    {
        // Checked at the moment of the tap, because the number of tokens can change while the
        // screen is open. Without enough of them the screen stays and a message appears at the
        // widget's button.
        if (_tokenProgression.CanSpendDefaultAmount()) Retry();
        else FlyoutManager.ShowGenericMessage("UI/GuildBossBattleBriefingPopup_BattleButton_OutOfBattleTokens_Flyout", StaminaTokensWidget.ButtonImageDisabler.SceneObject);
    }

    public void HandleOnInfoButtonPressed(SceneObject anchor) => Explain(anchor, "UI/GameMode_Screen_TreasureBeach_Title", Pieces.TermOf(KalnLocalization.Tooltips.TreasureBeach_Tooltip_BattlePreview));
    public void HandleOnDamageDealtTapped(SceneObject anchor) => TooltipManager.ShowTitle(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.GuildBoss_Tooltip_DamageDealt_Title, false);

    /// <summary>
    /// Each of these methods leaves the previous state and enters its own, so they have to be
    /// called in the order of their numbers.
    /// </summary>
    public void State_1_Open() => ExitPreviousAndGetState<TreasureBeach_State_1_Open>().Enter(this, State_2_UpdateHealthBar);
    /// <summary>
    /// With 700 at the start and 450 after the battle, the bar is shown with 250 made.
    /// </summary>
    public void State_2_UpdateHealthBar() =>
        ExitPreviousAndGetState<TreasureBeach_State_2_UpdateProgressBar>().Enter(() => ShowProgress(_progressAtStartOfBattle - _progressAfterBattle), State_3_UpdateXp);
    public void State_3_UpdateXp() => EnterXp<TreasureBeach_State_3_UpdateXp>(State_4_ShowLoot);
    public void State_4_ShowLoot() => ExitPreviousAndGetState<TreasureBeach_State_4_ShowLoot>().Enter(_rewardWidgets, State_5_ShowButtons);
    public void State_5_ShowButtons() => ExitPreviousAndGetState<TreasureBeach_State_5_ShowButtons>().Enter(this);

    protected override void Build()
    {
        Title = BuildTitle();
        Subtitle = BuildSubtitle();
        // The button goes beside the title, which must therefore exist by now.
        BuildInfoButton(Title.Transform.Parent!, HandleOnInfoButtonPressed);
        HealthBar = ProgressBarWithDamageCounter.Create<TreasureBeachProgressBarWithDamageCounterVisuals>(BuildSection("Progress", "UI/TreasureBeach_ProgressBar_Title"), Inner, 60, "UI/DamageBar_Now");
        BuildHeroes();
        BuildRewards();
        StaminaTokensWidget = StaminaTokensWidget.Create(ContentLayoutGroup, Inner, new TreasureBeachTokenWidgetVisuals());
        StaminaTokensWidgetContainer = StaminaTokensWidget.SceneObject;
        // The check is passed as a function because _tokenProgression is still unset while the
        // screen is being built; Init assigns it later.
        BuildNextBattle(new TreasureBeachTokenWidgetVisuals(), () => _tokenProgression.CanSpendDefaultAmount(), HandleOnRetryTapped);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);
        AddState<TreasureBeach_State_1_Open>(0.6f, PoseOpening);
        AddState<TreasureBeach_State_2_UpdateProgressBar>(0.2f);
        AddState<TreasureBeach_State_3_UpdateXp>(0.2f);
        AddState<TreasureBeach_State_4_ShowLoot>(0.2f);
        AddState<TreasureBeach_State_5_ShowButtons>(0.3f, PoseButtons);
    }

    /// <summary>
    /// The starting value stays the same in both calls and only made differs, which lets the bar
    /// show the loss as a step from the earlier state.
    /// </summary>
    private void ShowProgress(int made) => HealthBar.Show(_fullProgress, _progressAtStartOfBattle, made, showFullHealth: true, animate: true);
}
