/*
 * Shows the outcome of a battle against waves: headline, heroes, one element per wave, rewards and
 * live events. Build creates the sections, the templates for pooled widgets and the three states,
 * and Show relies on them, so Build has to run first. Show fills everything in and only then
 * enters the opening state. The first two states each receive the method that enters the next one,
 * so the screen goes from opening through the XP update to the buttons.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The three state classes add nothing to their bases. What counts is that their types differ:
/// AddState registers each state by its type, and the State_ methods ask for it by the same type.
/// </summary>
public sealed class Waves_State_1_Open : OpenState;
public sealed class Waves_state_2_UpdateXp : UpdateXpState;
public sealed class Waves_State_3_Continue : ButtonsState;

/// <summary>The result of a battle against waves. It can't be repeated.</summary>
public sealed class WavesBattleEndScreen : ModeEndScreen
{
    internal SceneObject[] ObjectsToActiveWhenWon = null!, ObjectsToActiveWhenDefeated = null!;
    internal WavesProgressHudElement WavesProgressHudElementTemplate = null!;
    internal RectTransform WavesProgressHudElementContainer = null!;
    internal RewardWidget RewardWidgetTemplate = null!;

    protected override string LevelUpTextureName => "WavesBattleEndLevelUpEffect";

    public void Init(
        ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker) =>
        InitMode(GuiId.WavesBattleEndScreen, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);

    public void Show(
        bool didWin, IEnumerable<UnitEndResult> unitResults, IEnumerable<WaveState> waveStates, List<LootReward> rewards, Action onScreenClosed, List<AModifier>? modifiers)
    {
        Begin(onScreenClosed, null);
        ObjectsToActiveWhenWon.SetActive(didWin);
        ObjectsToActiveWhenDefeated.SetActive(!didWin);
        Conclude(didWin, unitResults);
        ShowHeroes(unitResults, modifiers);
        // The list gives access to the last wave, and the sequence is read only once. Without
        // waves the loop body does not run, so waves[^1] is not evaluated on an empty list.
        var waves = waveStates.ToList();
        foreach (var wave in waves) ShowWave(wave, isLast: wave == waves[^1]);
        var groups = rewards.ForAnyOutcome().Sum();
        foreach (var reward in groups) WidgetPool.GetTrackedInstance(this, GuiId, RewardWidgetTemplate, RewardsElementGroup).Show(reward, default);
        NoLootReceivedText.SetActive(groups.Count == 0);
        ArrangeRewards();
        ShowRelevantLiveEvents(GameMode.Waves);
        Show();
        State_1_Open();
    }

    public void HandleOnInfoButtonPressed(SceneObject anchor) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.Waves_Description);

    public void State_1_Open() => ExitPreviousAndGetState<Waves_State_1_Open>().Enter(this, State_2_UpdateXp);
    public void State_2_UpdateXp() => EnterXp<Waves_state_2_UpdateXp>(State_3_Continue);
    public void State_3_Continue() => ExitPreviousAndGetState<Waves_State_3_Continue>().Enter(this);

    protected override void Build()
    {
        ObjectsToActiveWhenWon = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        ObjectsToActiveWhenDefeated = BuildDefeat();
        // The button hangs on the headline's parent, because Show deactivates the victory headline
        // itself after a defeat.
        BuildInfoButton(ObjectsToActiveWhenWon[0].Transform.Parent!, HandleOnInfoButtonPressed);
        var waves = Shape.New<HorizontalLayout>("Waves", "", BuildSection("Waves", "UI/GameMode_Screen_Waves_Title")).Size(Inner, 104);
        (waves.Spacing, waves.ChildAlignment) = (22, Align.MiddleCenter);
        WavesProgressHudElementContainer = waves.RectTransform;
        WavesProgressHudElementTemplate = PoolableWidget.CreateTemplate<WavesProgressHudElement>(this, 100, 100);
        BuildHeroes();
        BuildRewards();
        RewardWidgetTemplate = PoolableWidget.CreateTemplate<RewardWidget>(this, RewardWidth, RewardHeight);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);
        AddState<Waves_State_1_Open>(0.6f, PoseOpening);
        AddState<Waves_state_2_UpdateXp>(0.2f);
        AddState<Waves_State_3_Continue>(0.3f, PoseButtons);
    }

    private void ShowWave(WaveState wave, bool isLast)
    {
        var element = WidgetPool.GetTrackedInstance(this, GuiId, WavesProgressHudElementTemplate, WavesProgressHudElementContainer);
        // A wave that is neither defeated nor ongoing counts as upcoming.
        if (wave.IsDefeated()) element.ShowClearedWave();
        else if (wave.IsOngoing()) element.ShowOpenWave();
        else element.ShowUpcomingWave();
        // This is set for the last wave as well as for the others, since an element from the pool
        // may have had another position before.
        element.FillerBar.SceneObject.SetActive(!isLast);
        // The index counts from 0, so the wave with index 0 is labelled 1.
        element.TurnCounterText.Text = $"{wave.Index + 1}";
        element.OnTappedCallback = anchor => TooltipManager.ShowWaveInfo(anchor, ArrowPosition.Down, wave);
    }
}
