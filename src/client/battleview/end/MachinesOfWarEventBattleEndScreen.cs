/*
 * Shows the result of a battle together with the health that heroes and enemies have left. Show
 * keeps the ViewData in _data, fills the screen and enters the first state; the states then run
 * through stars, experience, loot, an extra step for a lightning victory, and buttons. The rewards
 * are the exception: Show only stores the work in _populateRewardsAction, and the loot step
 * carries it out. HideInternal clears both fields, so what the handlers need from a result is
 * available only while it is shown.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The result of a battle in an event whose heroes keep their wounds. After a defeat it also shows the enemies' remaining health.</summary>
public sealed class MachinesOfWarEventBattleEndScreen : EndScreen, IBattleEndScreen
{
    /// <param name="CompleteLineUpEnemyHealth">The enemies with the health that they have left.</param>
    /// <param name="UnitEnhancements">The enhancements of each hero.</param>
    public sealed record ViewData(
        bool DidWin, bool HasLightningVictory, int? TunrsNeededForLightningVictory, (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) UnitsResults,
        List<UnitModelWithHealth> CompleteLineUpEnemyHealth, UnitModelWithHealth EnemyMachineOfWarUnit, LootResult Rewards, int StarsEarned, bool CanRetry, Action OnRetry,
        Action OnContinue, List<AModifier>? Modifiers, Dictionary<string, List<MachineOfWarEventEnhancementType>> UnitEnhancements);

    /// <summary>
    /// Lies in the enemies' section, which Build adds to DefeatContainers.
    /// </summary>
    internal RectTransform Defeated_EnemyUnitPortraitContainer = null!;
    internal SceneObject[] VictoryContainers = null!, LightningVictoryContainers = null!, DefeatContainers = null!;
    internal Button RetryButton = null!;
    internal Localize RetryButtonLocalizedText = null!;
    private ViewData? _data;
    /// <summary>
    /// The rewards still to be added; null once the loot step has run or the screen has been
    /// hidden.
    /// </summary>
    private Action? _populateRewardsAction;
    private ILootProgression? _lootProgression;

    public void Init(
        ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, ILootProgression? loot,
        IFeatureUnlocker? featureUnlocker)
    {
        GuiId = GuiId.MachinesOfWarEventBattleEndScreen;
        _lootProgression = loot;
        InitLiveEvents(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    public void Show(ViewData data)
    {
        // The portraits and rewards of the last result have to go back to the pool before new ones
        // are taken below.
        ReturnAllTrackedInstancesToPool();
        _data = data;
        // This adds the bonus to the given rewards themselves, so it must happen only once.
        _populateRewardsAction = () => PopulateRewards((_lootProgression?.AddResourceBonusAmount(data.Rewards, LootSource.MachinesOfWar) ?? data.Rewards).Rewards
            .Select(loot => data.DidWin || loot.Source != LootSource.Base ? loot : loot with { Source = LootSource.Lost }));
        StarsContainer.SetActive(data.DidWin);
        for (var i = 0; i < Stars.Length; i++) Stars[i].SetActive(i < data.StarsEarned);
        // The lightning victory flag decides first and rules out both other headlines. Without it
        // DidWin chooses between victory and defeat, so exactly one group is on.
        LightningVictoryContainers.SetActive(data.HasLightningVictory);
        VictoryContainers.SetActive(data.DidWin && !data.HasLightningVictory);
        DefeatContainers.SetActive(!data.DidWin && !data.HasLightningVictory);
        ShowOwnUnits(data);
        ShowEnemies(data);
        NoLootReceivedText.SetActive(data.Rewards.Rewards.Count == 0);
        ShowLightningVictoryRewardIfNecessary(data.HasLightningVictory, data.Rewards);
        KalnLocalization.Ui.BattleEndScreen_RetryButton(RetryButtonLocalizedText, data.StarsEarned);
        RetryButton.SceneObject.SetActive(data.CanRetry);
        Conclude(data.DidWin, data.UnitsResults.Heroes, data.StarsEarned);
        ShowRelevantLiveEvents(GameMode.MachinesOfWarEvent);
        Show();
        // Entered last, since the following states use the portraits and the level-up flag set
        // above.
        EnterFirst<State_1_ShowStars>(GoToState2_UpdateXp);
    }

    /// <summary>
    /// Runs the action without hiding the screen, unlike continuing, which goes through Leave.
    /// </summary>
    public void HandleOnRetryTapped() => _data?.OnRetry?.Invoke();
    /// <summary>
    /// The action is read from _data before Leave hides the screen, because HideInternal clears
    /// _data.
    /// </summary>
    public void HandleOnContinueTapped() => Leave(_data?.OnContinue);
    public override void HandleOnBackButtonPressed() => HandleOnContinueTapped();
    public void HandleOnInfoButtonTapped(SceneObject button) => TooltipManager.ShowBattlePreviewPopup_Info(button, ArrowPosition.Up);
    public void HandleOnLightningVictoryTapped(SceneObject button) => ShowLightningVictoryTooltip(button, _data?.TunrsNeededForLightningVictory);
    public void HandleOnStar0StartedFlyingIn() => PlayStar(0, _data?.StarsEarned ?? 0);
    public void HandleOnStar1StartedFlyingIn() => PlayStar(1, _data?.StarsEarned ?? 0);
    public void HandleOnStar2StartedFlyingIn() => PlayStar(2, _data?.StarsEarned ?? 0);

    public void GoToState2_UpdateXp()
    {
        var state = ExitPreviousAndGetState<State_2_UpdateXp>();
        // Init hands over the portraits and the level-up flag, so it has to come before Enter
        // starts the state.
        state.Init(_unitPortraits, _hasAnyUnitLevelUp, AnimateXpProgressSoundEffects);
        state.Enter(GoToState3_ShowLoot);
    }

    public void GoToState3_ShowLoot()
    {
        // After a defeat, loot from the base source is shown as lost: it is copied with the source
        // Lost, while loot from other sources stays as it is. Without a loot progression the
        // rewards are used without a bonus.
        _populateRewardsAction?.Invoke();
        // Forgotten after use, so that entering this step again cannot add the bonus a second
        // time.
        _populateRewardsAction = null;
        ExitPreviousAndGetState<State_3_ShowCampaignLoot>().Enter(_rewardWidgets, GoToLightningVictoryOrShowButtons);
    }

    public void GoToLightningVictoryOrShowButtons()
    {
        // Only a lightning victory gets the additional state; other results go straight to the
        // buttons. _data must still be set, so the screen may not have been hidden before this
        // step.
        if (_data!.HasLightningVictory) ExitPreviousAndGetState<State_4_ShowLightningVictory>().Enter(GoToState4_1_ShowEventProgress);
        else GoToState5_ShowButtons();
    }

    /// <summary>
    /// Has no state of its own and only leads on to the buttons.
    /// </summary>
    public void GoToState4_1_ShowEventProgress() => GoToState5_ShowButtons();
    public void GoToState5_ShowButtons() => ExitPreviousAndGetState<State_5_ShowButtons>().Enter(this);

    /// <summary>Hides the screen and runs the action.</summary>
    private void Leave(Action? action)
    {
        Hide();
        action?.Invoke();
    }

    protected override void Build()
    {
        VictoryContainers = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        LightningVictoryContainers = [BuildHeadline("UI/BattleEndScreen_LightningVictory", "gold")];
        DefeatContainers = BuildDefeat();
        BuildInfoButton(VictoryContainers[0].Transform.Parent!, HandleOnInfoButtonTapped);
        BuildStars();
        BuildHeroes();
        var enemies = BuildSection("Enemies", "UI/MoW_Event_BES_Enemies", "card.enemy");
        Defeated_EnemyUnitPortraitContainer = BuildPortraits(enemies);
        // The enemies' section joins the defeat headline, so Show turns both on and off together.
        // This is why ShowEnemies can fill the section after every result without it appearing
        // after a victory.
        DefeatContainers = [.. DefeatContainers, enemies.SceneObject];
        machineOfWarSpacer = BuildSpacer(Defeated_EnemyUnitPortraitContainer);
        BuildLightningVictoryReward(BuildRewards(), HandleOnLightningVictoryTapped);
        RetryButton = BuildButton("Retry", "button", "UI/BattleEndScreen_Retry", HandleOnRetryTapped, out RetryButtonLocalizedText);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);
        // The state lasts until one more star would begin, which gives the last star its full
        // turn. The handlers are called by name at the start of each star.
        AddState<State_1_ShowStars>(StarBegins(CampaignProgression.MAX_STARS), PoseStars,
            (StarBegins(0), nameof(HandleOnStar0StartedFlyingIn)), (StarBegins(1), nameof(HandleOnStar1StartedFlyingIn)), (StarBegins(2), nameof(HandleOnStar2StartedFlyingIn)));
        AddState<State_2_UpdateXp>(0.2f);
        AddState<State_3_ShowCampaignLoot>(0.2f);
        AddState<State_4_ShowLightningVictory>(0.6f, PoseLightningVictory);
        AddState<State_5_ShowButtons>(0.3f, PoseButtons);
    }

    protected override void HideInternal()
    {
        (_data, _populateRewardsAction) = (null, null);
        base.HideInternal();
    }

    private void ShowOwnUnits(ViewData data)
    {
        // GoToState2_UpdateXp hands this flag on, so it must not keep a level-up from the last
        // result.
        _hasAnyUnitLevelUp = false;
        NoHeroesDeployedText.SetActive(data.UnitsResults.Heroes.Count == 0);
        // Heroes stay in the order given. A hero without an entry among the enhancements, or a
        // result without any, passes null.
        foreach (var result in data.UnitsResults.Heroes)
            AddHero(result).ShowWithHealth(
                result.UnitModel, result.XpBefore, result.XpAfter, result.TotalXpGained, data.Modifiers.Has(ModifierType.unitXp), result.MaxHP, result.RemainingHP,
                enhancements: data.UnitEnhancements?.GetValueOrDefault(result.UnitId));
        ArrangePortraits(UnitPortraitContainer);
    }

    private void ShowEnemies(ViewData data)
    {
        var (enemies, machine) = (data.CompleteLineUpEnemyHealth, data.EnemyMachineOfWarUnit);
        foreach (var enemy in enemies)
            AddPortrait(Defeated_EnemyUnitPortraitContainer).ShowWithHealthAndWithoutXp(enemy.UnitModel, false, enemy.MaxHealth, enemy.RemainingHealth);
        machineOfWarSpacer.SetActive(machine != null);
        // Moves the spacer behind the enemies just added. The machine's portrait is added
        // afterwards, which gives the order enemies, spacer, machine; this line must therefore
        // stay between the two.
        machineOfWarSpacer.Transform.SiblingIndex = int.MaxValue;
        // The machine has no health of its own here: it is shown as dead when every enemy has less
        // than 1 health left. Enemies with 0 and 0 give dead, 0 and 35 alive. An empty list also
        // counts as dead, because TrueForAll is true for it.
        if (machine != null)
            AddPortrait(Defeated_EnemyUnitPortraitContainer).ShowWithoutXp(machine.UnitModel, enemies.TrueForAll(enemy => enemy.RemainingHealth < 1), isMachineOfWar: true);
        ArrangePortraits(Defeated_EnemyUnitPortraitContainer);
    }
}
