using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public partial interface IViewCommandExecutor
{
    /// <summary>Continues after all celebrations, or at once when there are none.</summary>
    void GoOnAfterCelebrations(Action next);

    /// <summary>Celebrates a new power level before the player continues to another page.</summary>
    void GoOnAfterPowerLevel(Action next);
}

// Celebrations of heroes and power levels
public sealed partial class ViewCommandExecutor
{
    private readonly Queue<(Func<KalnBasePopup?> Open, Action? After)> _celebrations = [];
    private KalnBasePopup? _celebrating;

    public void GoOnAfterCelebrations(Action next) => Celebrate(() => null, next);

    public void EvolveUnit(string unitId) => menus.Player.UnitProgression.AscentOrEvolveOrUnlockUnit(unitId);

    public void ShowAdditionalUnlockSequencesIfNeeded(
        Action? postAction, ResourceCategory? filterByResourceCategory, bool checkForCampaignUnlock, bool checkForDraftRewards)
    {
        if (checkForDraftRewards) ShowIfNeededPendingDrafts(showMessageFirst: false, ShowHeroes);
        else ShowHeroes();

        void ShowHeroes() => ShowIfNeededUnlockedUnitScreen(postAction, filterByResourceCategory, checkForCampaignUnlock);
    }

    public void ShowIfNeededUnlockedUnitScreen(Action? postAction, ResourceCategory? filterByResourceCategory, bool checkForCampaignUnlock)
    {
        // The maps of events have rewards to show before the heroes.
        var isTooEarly = menus.MachinesOfWarMap.ShouldSkipUnitUnlockSequence() || menus.CampaignEventMap.ShouldSkipUnitUnlockSequence();
        Queue<ShowUnlockUnitScreenCommand.UnitInfo> units = new(
            isTooEarly ? [] : menus.Player.UnitProgression.GetUnlockableUnits(filterByResourceCategory).Select(unit => new ShowUnlockUnitScreenCommand.UnitInfo { Unit = unit }));
        // Each new hero may unlock another campaign.
        if (units.Count > 0) ShowUnlockUnitScreen(units, postAction, checkForCampaignUnlock: true);
        else if (checkForCampaignUnlock) ShowCampaignUnlockedPopupIfNecessary(postAction);
        else postAction?.Invoke();
    }

    /// <summary>Introduces the heroes one after the other. Each joins as its screen opens.</summary>
    public void ShowUnlockUnitScreen(Queue<ShowUnlockUnitScreenCommand.UnitInfo> unlockedUnits, Action? onFinish, bool checkForCampaignUnlock)
    {
        if (menus.Player.FeatureUnlocker.IsSilentModeEnabled()) UnlockSilently(unlockedUnits);
        else
            foreach (var info in unlockedUnits) Celebrate(() => OpenUnlockScreen(info.Unit));
        Celebrate(() => null, () =>
        {
            UpdateHomeScreenIfNecessary();
            if (checkForCampaignUnlock) ShowCampaignUnlockedPopupIfNecessary(onFinish);
            else onFinish?.Invoke();
        });
    }

    public void CheatShowUnlockUnitScreen(IUnitModel unit) => Celebrate(() => OpenUnlockScreen(unit, isFake: true));

    /// <summary>Nothing is celebrated for heroes who cannot pay for their next star or rarity.</summary>
    public void ShowEvolveUnitScreenIfNecessary(IUnitModel unit, bool allowUndo, Action? onScreenStartedClosing) => Celebrate(() =>
    {
        if (!unit.IsPendingEvolveOrAscent()) return null;
        KalnBasePopup screen;
        if (RarityOfNextStep(unit) == RarityOf(unit, unit.GetCurrentProgressionLevel()))
        {
            screen = menus.evolveUnit.Get()!;
            menus.evolveUnit.Get()!.Show(unit, isFake: false);
        }
        else
        {
            screen = menus.ascendUnit.Get()!;
            menus.ascendUnit.Get()!.Show(unit, allowUndo, isFake: false);
        }
        screen.SubscribeOneShotToStartedHiding(_ =>
        {
            menus.Refresh();
            onScreenStartedClosing?.Invoke();
        });
        return screen;
    });

    public void CheatShowEvolveUnitScreen(IUnitModel unit) => Celebrate(() =>
    {
        if (RarityOfNextStep(unit) == RarityOf(unit, unit.GetCurrentProgressionLevel()))
        {
            menus.evolveUnit.Get()!.Show(unit, isFake: true);
            return menus.evolveUnit.Get();
        }
        menus.ascendUnit.Get()!.Show(unit, allowUndo: false, isFake: true, RarityOfNextStep(unit));
        return menus.ascendUnit.Get();
    });

    /// <summary>Celebrates one new level. The next one is celebrated on the home page.</summary>
    /// <returns>False when there is no new level.</returns>
    public bool ShowPowerLevelUpSequenceScreenIfNecessary() =>
        // The tutorials of the last level may still be due, as they do not start on the way to a battle.
        menus.Player.playerProgression.HasUnclaimedPowerLevelUp() && !menus.TutorialStarter.IsAnyTutorialActive() && TeachPowerLevel()
        || ShowPowerLevelUp(() => menus.TutorialStarter.TryTriggerUnfinishedPowerLevelUpTutorials(out _));

    /// <summary>The new level is celebrated after the tutorial, unless that leads away from the home page.</summary>
    private bool TeachPowerLevel()
    {
        if (!menus.TutorialStarter.TryTriggerUnfinishedPowerLevelUpTutorials(out _)) return false;
        if (Globals.Get()?.tutorialManager is { } lessons)
            lessons.OnTutorialFinishedOneShot += () =>
            {
                if (Navigation.GetCurrentScreen() == ScreenType.Home) ShowPowerLevelUpSequenceScreenIfNecessary();
            };
        return true;
    }

    /// <remarks>The tutorials of the level start later, on the home page.</remarks>
    public void GoOnAfterPowerLevel(Action next)
    {
        if (!ShowPowerLevelUp(next)) next();
    }

    private bool ShowPowerLevelUp(Action next)
    {
        var player = menus.Player.playerProgression;
        if (!player.HasUnclaimedPowerLevelUp()) return false;
        Celebrate(() =>
        {
            // The level may have been claimed since, if two celebrations were requested.
            if (!player.HasUnclaimedPowerLevelUp()) return null;
            var previous = player.GetClaimedPowerLevel();
            // The counters grow only when the rewards have flown to them.
            var rewards = player.ClaimPowerLevelUp();
            return OpenPowerLevelUp(previous, player.GetClaimedPowerLevel(), rewards);
        }, () => ShowAdditionalUnlockSequencesIfNeeded(next, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true));
        return true;
    }

    public void FakeShowPowerLevelUpSequenceScreen() => Celebrate(() =>
    {
        var level = menus.Player.playerProgression.GetClaimedPowerLevel();
        return OpenPowerLevelUp(
            level, new(level.GetValue() + 1), [new() { Reward = Reward.ForResource(ResourceType.gold, 40) }, new() { Reward = Reward.ForResource(ResourceType.gems, 40) }]);
    });

    private PowerLevelUpSequenceScreen OpenPowerLevelUp(Level previous, Level now, List<LootReward> rewards)
    {
        var (player, screen) = (menus.Player.playerProgression, menus.powerLevelUp.Get()!);
        screen.SubscribeOneShotToStartedHiding(_ => menus.Refresh());
        screen.Show(
            now, player.GetCurrentPowerScore(), player.GetPowerNeededToReachLevel(new(now.GetValue() + 1)), player.GetMaxStamina(now), player.GetMaxStamina(previous), rewards,
            Self.QueueManualAnimationTriggeringOfAllRewardResources(rewards.Select(it => it.Reward).OfType<Reward>()),
            player.GetIconAndLocalizationOfAdditionalInfoOfPowerLevel(now) ?? GetNews(now));
        return screen;
    }

    /// <summary>The features that a power level unlocks.</summary>
    private List<PowerLevelAdditionalInfo> GetNews(Level level)
    {
        var (unlocks, player) = (menus.Player.FeatureUnlocker, menus.Player.playerProgression);
        List<(string Sign, string Name, Level Needed)> features =
        [
            ("quest", "Quests", unlocks.PowerLevelNeededToUnlockQuests), ("crown", "Achievements", unlocks.PowerLevelNeededToUnlockAchievements),
            ("ticket", "Raids", unlocks.PowerLevelNeededToUnlockRaids), .. unlocks.CanDownloadDLC() ? GetFeaturesAfterCampaign(unlocks) : [],
        ];
        List<PowerLevelAdditionalInfo> news = [.. features.Where(it => it.Needed == level).Select(Tell)];
        if (player.GetMaxStamina(level) > player.GetMaxStamina(new(level.GetValue() - 1))) news.Add(new(PowerLevelUpSequenceScreen.Stamina, "UI/PowerLevelUp_Max_Stamina"));
        return news;
    }

    /// <summary>The features that need the end of the first campaign besides their power level.</summary>
    private static List<(string Sign, string Name, Level Needed)> GetFeaturesAfterCampaign(IFeatureUnlocker unlocks) =>
    [
        ("medal", "BattlePass", unlocks.PowerLevelNeededToUnlockBattlePass), ("trophy", "PvP", unlocks.PowerLevelNeededToUnlockPvp),
        ("truck", "Machines", unlocks.PowerLevelNeededToUnlockMachinesOfWar), ("guild", "Guilds", unlocks.PowerLevelNeededToUnlockGuilds),
        ("chest", "TreasureBeach", unlocks.PowerLevelNeededToUnlockTreasureBeach), ("wind", "Waves", unlocks.PowerLevelNeededToUnlockWaves),
        ("swap", "LiveMatches", unlocks.PowerLevelNeededToUnlockSyncPvp), ("calendar", "HeroRelease", unlocks.PowerLevelNeededToUnlockHeroReleaseEvent),
        ("calendar", "LinearHero", unlocks.PowerLevelNeededToUnlockLinearHeroEvent), ("calendar", "Legendary", unlocks.PowerLevelNeededToUnlockLegendaryEvent),
        ("calendar", "Season", unlocks.PowerLevelNeededToUnlockSeasonalEvent),
    ];

    /// <summary>The features that the end of the first campaign unlocks at once, since their power level was reached before.</summary>
    private List<PowerLevelAdditionalInfo> GetOpenedByCampaign() =>
        [new("mail", "UI/PowerLevelUp_Inbox_Unlocked"), .. GetFeaturesAfterCampaign(menus.Player.FeatureUnlocker).Where(it => it.Needed <= menus.Player.playerProgression.GetClaimedPowerLevel()).Select(Tell)];

    private static PowerLevelAdditionalInfo Tell((string Sign, string Name, Level Needed) feature) => new(feature.Sign, $"UI/PowerLevelUp_{feature.Name}_Unlocked");

    private KalnUnlockUnitScreen? OpenUnlockScreen(IUnitModel unit, bool isFake = false)
    {
        // The hero may have joined since, if two introductions were requested. Shards of an event can pay for the hero as well.
        if (!isFake && !menus.Player.UnitProgression.IsPendingUnlock(unit.Id)) return null;
        var screen = menus.unlockUnit.Get()!;
        screen.SubscribeOneShotToStartedHiding(_ => menus.Refresh());
        screen.Show(unit, isFake);
        if (!isFake) menus.GreetedHero = unit;
        return screen;
    }

    private void UnlockSilently(Queue<ShowUnlockUnitScreenCommand.UnitInfo> units)
    {
        if (units.Count == 0) return;
        foreach (var info in units) EvolveUnit(info.Unit.Id);
        menus.FlyoutManager.ShowGenericMessage(label => label.SetRawText($"SILENT MODE\nUnlocked: {string.Join(", ", units.Select(info => info.Unit.Id))}"), Vector3.Zero);
    }

    /// <summary>Queues a celebration, so that several follow each other.</summary>
    /// <param name="open">Opens the screen, and returns null when there is nothing left to celebrate.</param>
    /// <param name="after">Called afterwards, even if no screen was opened.</param>
    private void Celebrate(Func<KalnBasePopup?> open, Action? after = null)
    {
        _celebrations.Enqueue((open, after));
        GoOnCelebrating();
    }

    private void GoOnCelebrating()
    {
        // A screen that was destroyed with its scene does not block the queue.
        while (_celebrating == null && _celebrations.TryDequeue(out var next))
        {
            var screen = next.Open();
            if (screen == null)
            {
                next.After?.Invoke();
                continue;
            }
            _celebrating = screen;
            screen.SubscribeOneShotToFinishedHiding(_ =>
            {
                _celebrating = null;
                next.After?.Invoke();
                GoOnCelebrating();
            });
        }
    }

    private UnitRarity RarityOfNextStep(IUnitModel unit) => RarityOf(unit, unit.GetNextProgressionLevel());
    private UnitRarity RarityOf(IUnitModel unit, int progressionLevel) => menus.Player.UnitProgression.GetRarityForProgressionIndex(progressionLevel, unit.Id);
}
