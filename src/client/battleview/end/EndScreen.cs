using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The result of a battle, which is revealed step by step beside its heroes. Taps count only after the last step. The screen computes no results and can be left only through the given actions. Each game mode has a screen of its own, which is created once and filled again for each battle.
/// </summary>
public abstract partial class EndScreen : MainNavigationMenu, IBackButtonControlled
{
    protected readonly List<BattleEndUnitPortrait> _unitPortraits = [];
    protected readonly List<BattleEndScreenRewardWidget> _rewardWidgets = [];
    protected TimelineControlledScreenBaseState? _currentState;
    protected bool _hasAnyUnitLevelUp;
    protected ILiveEventsProgression? _liveEventsProgression;

    public virtual bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>Whether everything has been shown, so that taps count.</summary>
    public bool IsReady => !IsHidden() && TapReceiver.Enabled;

    public int ShownStars => StarsContainer is { ActiveSelf: true } ? Stars.Count(star => star.ActiveSelf) : 0;

    public override void Show()
    {
        FitPortraits();
        _stage.OpenToBattle();
        BackButtonManager?.Register(this);
        base.Show();
    }

    /// <summary>Does nothing, because the screen is left only through its buttons.</summary>
    public virtual void HandleOnBackButtonPressed() { }
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    /// <summary>Allows or blocks taps. Blocked taps don't reach what lies behind the screen either.</summary>
    public void AllowTaps(bool allow) => (TapReceiver.Enabled, _controlGroup.Interactable) = (allow, allow);

    protected void InitLiveEvents(
        ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker)
    {
        _liveEventsProgression = liveEvents;
        RelevantLiveEventsWidget.Init(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
        Hide();
    }

    protected override void HideInternal()
    {
        BackButtonManager?.Unregister(this);
        RelevantLiveEventsWidget.Hide();
        ReturnAllTrackedInstancesToPool();
        _stage.ForgetBattle();
        base.HideInternal();
    }

    protected override void ReturnAllTrackedInstancesToPool()
    {
        _unitPortraits.Clear();
        _rewardWidgets.Clear();
        base.ReturnAllTrackedInstancesToPool();
    }

    // Steps
    protected T ExitPreviousAndGetState<T>() where T : TimelineControlledScreenBaseState
    {
        _currentState?.Exit();
        var state = Get<T>();
        _currentState = state;
        return state!;
    }

    /// <summary>Enters the first step a little later, because the first frames of a screen take long and would swallow its beginning.</summary>
    protected void EnterFirst<T>(Action goOn) where T : OpenState
    {
        Run(EnterLater());

        IEnumerator EnterLater()
        {
            var state = ExitPreviousAndGetState<T>();
            state.Enter(this, goOn);
            state.Pause();
            yield return null;
            yield return null;
            state.Resume();
        }
    }

    // Content
    protected virtual BattleEndUnitPortrait AddPortrait(RectTransform? container = null)
    {
        var portrait = WidgetPool.GetTrackedInstance(this, GuiId, UnitPortraitTemplate, container ?? UnitPortraitContainer);
        portrait.Init(WidgetPool, TooltipManager);
        _unitPortraits.Add(portrait);
        return portrait;
    }

    /// <summary>Adds the portrait of a hero, and notes whether he has risen in level.</summary>
    protected BattleEndUnitPortrait AddHero(UnitEndResult result, RectTransform? container = null)
    {
        _hasAnyUnitLevelUp |= result.XpAfter.CurrentLevel != result.XpBefore.CurrentLevel;
        return AddPortrait(container);
    }

    /// <summary>Adds the heroes' portraits in the given order, the living ones first.</summary>
    protected void ShowHeroes(IEnumerable<UnitEndResult> results, List<AModifier>? modifiers, Func<UnitEndResult, bool>? isSpent = null)
    {
        _hasAnyUnitLevelUp = false;
        foreach (var result in results.OrderBy(result => result.IsDead))
        {
            var spent = isSpent?.Invoke(result) ?? false;
            AddHero(result).Show(
                result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, result.IsDead, modifiers.Has(ModifierType.unitXp), isExhausted: spent, isDisabled: spent);
        }
        NoHeroesDeployedText.SetActive(_unitPortraits.Count == 0);
        ArrangePortraits(UnitPortraitContainer);
    }

    /// <summary>Adds the machine's portrait behind those of the heroes.</summary>
    protected BattleEndUnitPortrait? AddMachineOfWar(UnitEndResult? machineOfWar)
    {
        machineOfWarSpacer.SetActive(machineOfWar != null);
        if (machineOfWar == null) return null;
        machineOfWarSpacer.Transform.SiblingIndex = int.MaxValue;
        var portrait = AddPortrait();
        ArrangePortraits(UnitPortraitContainer);
        return portrait;
    }

    /// <summary>Adds the rewards, which stay hidden until they are revealed.</summary>
    /// <returns>The number of added rewards.</returns>
    protected int AddRewards(IEnumerable<LootReward> rewards, RewardWidget.Options options = default)
    {
        foreach (var reward in rewards.Sum())
        {
            var widget = WidgetPool.GetTrackedInstance(this, GuiId, RewardTemplate, RewardsElementGroup);
            widget.Show(reward, options);
            _rewardWidgets.Add(widget);
        }
        ArrangeRewards();
        return _rewardWidgets.Count;
    }

    protected void PopulateRewards(IEnumerable<LootReward> rewards) => AddRewards(rewards, new() { ShowLockedUnitAnimatedShardsProgressBar = true });

    protected void ShowLightningVictoryRewardIfNecessary(bool hasLightningVictory, LootResult? rewards)
    {
        var reward = hasLightningVictory ? rewards?.Rewards.FindLast(reward => reward.Source == LootSource.LightningVictory).Reward : null;
        LightningVictoryRewardContainer.SetActive(reward != null);
        // The card of this reward contains it already.
        if (reward != null) LightningVictoryRewardAmountText.Say("UI/Reward_Included", ("SOURCE", RewardKinds.Of(reward).Title(reward, Menus?.Player).Text), ("AMOUNT", Numbers.Write(reward.Amount)));
    }

    /// <param name="rounds">The number of rounds; null shows no tooltip.</param>
    protected void ShowLightningVictoryTooltip(SceneObject button, int? rounds)
    {
        if (rounds is { } number)
            TooltipManager.ShowTitleDescription(button, ArrowPosition.Down, (title, description) => KalnLocalization.Tooltips.LightningVictory(title, description, number));
    }

    protected static void PlayStar(int star, int starsEarned)
    {
        if (starsEarned > star) SoundPlayer.Instance?.OnVictoryStar();
    }

    /// <param name="hasPassPoints">Whether the battle has brought points for the battle pass; null if every victory does.</param>
    protected void ShowRelevantLiveEvents(GameMode gameMode, bool? hasPassPoints = null)
    {
        RelevantLiveEventsWidget.HasPassPoints = hasPassPoints ?? !_isLost;
        RelevantLiveEventsWidget.Show(gameMode, true, RelevantLiveEventsWidget.Context.BattleScreen);
    }
}
