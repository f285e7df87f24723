using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// The result of a battle, revealed step by step beside those who fought it. It takes no tap before the last step. It computes no result and is left
/// only through the actions that it was given. Each game mode has its own, made once and filled anew for each battle.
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

    /// <summary>Only its buttons lead on.</summary>
    public virtual void HandleOnBackButtonPressed() { }
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    /// <summary>Taps beside a screen that takes none must not reach what lies behind it.</summary>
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

    /// <summary>The first frames of a screen take longer than others; its beginning should not be lost in them.</summary>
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

    /// <summary>Notes whether the hero rose in level.</summary>
    protected BattleEndUnitPortrait AddHero(UnitEndResult result, RectTransform? container = null)
    {
        _hasAnyUnitLevelUp |= result.XpAfter.CurrentLevel != result.XpBefore.CurrentLevel;
        return AddPortrait(container);
    }

    /// <summary>The living first, otherwise as they were given.</summary>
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

    /// <summary>Stands after the heroes.</summary>
    protected BattleEndUnitPortrait? AddMachineOfWar(UnitEndResult? machineOfWar)
    {
        machineOfWarSpacer.SetActive(machineOfWar != null);
        if (machineOfWar == null) return null;
        machineOfWarSpacer.Transform.SiblingIndex = int.MaxValue;
        var portrait = AddPortrait();
        ArrangePortraits(UnitPortraitContainer);
        return portrait;
    }

    /// <summary>Hidden until they are revealed.</summary>
    /// <returns>How many there are.</returns>
    protected int AddRewards(IEnumerable<LootReward> rewards, RewardWidget.Options options = default)
    {
        // What a quick victory brought has a line of its own.
        var isToldApart = LightningVictoryRewardContainer is { ActiveSelf: true };
        foreach (var reward in rewards.Where(it => !isToldApart || it.Source != LootSource.LightningVictory).Sum())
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
        if (reward != null) LightningVictoryRewardAmountText.Text = $"{RewardKinds.Of(reward).Title(reward, Menus?.Player).Text} {KalnLocalization.Ui.ForcedRewardAmountTranslation(reward.Amount)}";
    }

    /// <param name="rounds">Without them there is nothing to tell.</param>
    protected void ShowLightningVictoryTooltip(SceneObject button, int? rounds)
    {
        if (rounds is { } number)
            TooltipManager.ShowTitleDescription(button, ArrowPosition.Down, (title, description) => KalnLocalization.Tooltips.LightningVictory(title, description, number));
    }

    protected static void PlayStar(int star, int starsEarned)
    {
        if (starsEarned > star) SoundPlayer.Instance?.OnVictoryStar();
    }

    /// <param name="hasPassPoints">Whether the battle has brought any; left out, each victory has.</param>
    protected void ShowRelevantLiveEvents(GameMode gameMode, bool? hasPassPoints = null)
    {
        RelevantLiveEventsWidget.HasPassPoints = hasPassPoints ?? !_isLost;
        RelevantLiveEventsWidget.Show(gameMode, true, RelevantLiveEventsWidget.Context.BattleScreen);
    }
}
