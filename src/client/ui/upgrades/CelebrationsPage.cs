/*
 * Puts a player into the situation that a celebration needs, then opens the screen. Controls run
 * with values that the developer picks and keep them in the fields; States are named, take their
 * menus as a parameter and use fixed values. Most of these go through shared helpers, which first
 * change the player's progress or resources, then go to the home page and only then ask for the
 * screen. ShowNextStep differs: it shows a hero with an overridden step and leaves the player's
 * progress alone.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>For developers: opens the screens that celebrate heroes and power levels.</summary>
public sealed class CelebrationsPage : MenuPage
{
    public const string NewHero = "NewHero", Several = "Several", Star = "Star", Rarity = "Rarity", Confirm = "Confirm", PowerLevel = "PowerLevel", Way = "Way", WayOfMachine = "Way of a machine",
        Reset = "Reset";

    /// <summary>
    /// _who is an index into Heroes and _step one into the hero progression steps. Changing them
    /// opens nothing by itself; the buttons read them when pressed.
    /// </summary>
    private int _joining = 3, _step, _rewards = 2, _who;
    private bool _hasNotes = true;

    public override string Name => "celebrations";

    /// <summary>
    /// The step ends two below the count because ShowNextStep also looks at the step after it: with
    /// 20 steps the highest choice is 18, and 19 is still a valid index.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Who", Heroes.ConvertAll(it => it.Id), () => _who, to => _who = to) { Note = "Comes first among those who join." },
        new DebugNumber("Heroes who join", 0, 5, () => _joining, to => _joining = to), new DebugButton("Let them join", () => Join(MadeUp.Menus, _joining, Heroes[_who].Id)),
        new DebugNumber("Step of a hero", 0, Content.Config.units.heroProgressionSteps.Count - 2, () => _step, to => _step = to) { Note = "Of all the stars and rarities that there are." },
        new DebugButton("Show the next one", ShowNextStep),
        new DebugNumber("Rewards of a power level", 0, 10, () => _rewards, to => _rewards = to), new DebugToggle("It opens something", () => _hasNotes, to => _hasNotes = to),
        new DebugButton("Reach it", () => ReachPowerLevel(MadeUp.Menus, _rewards, _hasNotes)),
    ];

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (NewHero, menus => Join(menus, 1)),
        (Star, menus => Rise(menus, allowUndo: false, isNewRarity: false)),
        (Rarity, menus => Rise(menus, allowUndo: false, isNewRarity: true)),
        (Confirm, menus => Rise(menus, allowUndo: true, isNewRarity: true)),
        (PowerLevel, menus =>
        {
            Grow(12);
            menus.Player.FeatureUnlocker.ForceDownloadDLC();
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.FakeShowPowerLevelUpSequenceScreen();
        }),
        ("PowerLevelWithoutRewards", menus => ReachPowerLevel(menus, 0, hasNotes: false)),
        ("PowerLevelWithManyRewards", menus => ReachPowerLevel(menus, 10, hasNotes: true)),
        (Several, menus => Join(menus, 3)),
        (Way, menus =>
        {
            var (hero, resources) = (menus.Player.UnitProgression.GetUnlockedUnits()[0], menus.Player.resourceProgression);
            // Raises the hero four steps, so that the popup has progress to show and a reset has
            // something to undo. The costs are asked for anew in each round and handed out before
            // the step that uses them; null costs add nothing.
            for (var i = 0; i < 4; i++)
            {
                foreach (var cost in hero.GetUnitProgressionChangeCosts() ?? []) resources.AddResourceLocally(cost);
                menus.Player.UnitProgression.AscentOrEvolveOrUnlockUnit(hero.Id);
            }
            resources.AddResourceLocally(ResourceType.unitResetToken, 1);
            // The answers must be in place before the popup opens, as a reset started there asks
            // for them.
            AnswerReset(hero.Id);
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowHeroProgressionInfoPopup(hero);
        }),
        (WayOfMachine, menus =>
        {
            var units = menus.Player.UnitProgression;
            menus.viewCommandExecutor.ToHome(false);
            // Machines have to be let in here, or Find would have none to choose from. Locked ones
            // count too, so the player need not own one.
            menus.viewCommandExecutor.ShowHeroProgressionInfoPopup(units.GetUnit(units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: false).Find(units.IsMachineOfWar)!));
        }),
        (Reset, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            // The summary receives its data directly and needs no prepared answer. The unit is the
            // one whose shards are in _spent, so rewards and context match.
            menus.viewCommandExecutor.ShowUnitResetSummaryPopup(new() { rewards = _spent,
                context = new DelayedRewardsInboxItemUnitResetContext { unitId = "sarmaAlmoric", rarity = UnitRarity.Common, eventUnit = true, baseProgressionIndex = 5 } }, isPreview: true, () => { });
        }),
    ];

    /// <summary>
    /// Machines are left out before _who is applied, so the choice in Controls and the buttons must
    /// both index this same filtered list.
    /// </summary>
    private List<IUnitModel> Heroes => Player.Progression.UnitProgression.GetAllUnits().FindAll(unit => !unit.IsMachineOfWar());

    private static readonly List<Reward> _spent =
    [
        Reward.ForResource(ResourceType.gold, 12_400), Reward.ForXpBook("xpBookEpic", 12), Reward.ForUpgrade("upgDmgL015", 1), Reward.ForUpgrade("upgHpC001", 6),
        Reward.ForResource(ResourceCategory.Shards, "sarmaAlmoric", 130),
    ];

    private static DelayedRewardsInboxItemUnitResetContext ContextOf(string hero) => new() { type = nameof(DelayedRewardsInboxItemContextType.resetUnit), unitId = hero, rarity = UnitRarity.Common };

    /// <summary>Answers in place of the server, as only that knows what was spent on a hero.</summary>
    private void AnswerReset(string hero)
    {
        // Preview and reset share one list, so the player is given exactly what the preview
        // promised. The amounts are those of _spent, whatever the hero really cost.
        var rewards = _spent.ConvertAll(it => it.ToRewardDto());
        MadeUp.Server.Sayings["RESET_UNIT_PREVIEW"] = new UnitResetPreviewResponseDto { rewards = rewards, context = ContextOf(hero) };
        MadeUp.Server.Sayings["RESET_UNIT"] = new DelayedUnitResetResponseDto
        {
            inboxItem = new() { id = new("reset"), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.ResetUnit, rewards = rewards, context = ContextOf(hero) },
        };
    }

    private static void ReachPowerLevel(MenuSystems menus, int rewards, bool hasNotes)
    {
        menus.viewCommandExecutor.ToHome(false);
        var player = menus.Player.playerProgression;
        // The level shown is one above the claimed one, and nothing here claims it. With 11
        // claimed, the screen gets 12 as the new level, the power needed for 13, and the stamina
        // of 12 and 11.
        var (before, now) = (player.GetClaimedPowerLevel(), player.GetClaimedPowerLevel() + 1);
        menus.powerLevelUp.Get()!.Show(
            now, player.GetCurrentPowerScore(), player.GetPowerNeededToReachLevel(now + 1), player.GetMaxStamina(now), player.GetMaxStamina(before),
            [.. RewardsPage.Kinds.Take(rewards).Select(it => new LootReward { Reward = it })], [],
            hasNotes ?
            [
                new("trophy", "UI/PowerLevelUp_PvP_Unlocked"), new("guild", "UI/PowerLevelUp_Guilds_Unlocked"), new("calendar", "UI/PowerLevelUp_HeroRelease_Unlocked"),
                new("calendar", "UI/PowerLevelUp_Season_Unlocked"), new(PowerLevelUpSequenceScreen.Stamina, "UI/PowerLevelUp_Max_Stamina"),
            ] : null);
    }

    /// <summary>Lets the player find the shards of several heroes at once.</summary>
    /// <param name="first">The hero who joins first; null for any.</param>
    private static void Join(MenuSystems menus, int count, string? first = null)
    {
        var player = menus.Player;
        // False sorts before true, so the hero named by first leads and the others keep their
        // order; with null all compare equal and the order stays as it was. Fewer join if fewer
        // heroes are locked.
        foreach (var unit in player.UnitProgression.GetAllUnitsForCollectionScreen().Where(unit => unit.IsLocked() && !unit.IsMachineOfWar()).OrderBy(unit => unit.Id != first).Take(count))
            player.resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, unit.Id, 1);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded();
    }

    private void ShowNextStep()
    {
        var units = MadeUp.Menus.Player.UnitProgression;
        // The override makes the hero appear at _step, whatever step the player has really
        // reached.
        UnitModelWithOverride hero = new(Heroes[_who], _step, units);
        // An equal rarity at the next step means that only a star is gained; a different one calls
        // for the ascension screen.
        if (units.GetRarityForProgressionIndex(_step + 1, hero.Id) == hero.GetRarity()) MadeUp.Menus.evolveUnit.Get()!.Show(hero, isFake: true);
        else MadeUp.Menus.ascendUnit.Get()!.Show(hero, allowUndo: true, isFake: true);
    }

    private static void Rise(MenuSystems menus, bool allowUndo, bool isNewRarity)
    {
        var (units, resources) = (menus.Player.UnitProgression, menus.Player.resourceProgression);
        var hero = units.GetUnlockedUnits()[0];
        // Takes real steps until the next one is of the wanted kind. This is the only way out, so
        // the hero must still have such a step ahead.
        while (true)
        {
            // Paid before the check, so that the hero can also afford the step at which the loop
            // stops, which is left for the screen.
            foreach (var cost in hero.GetUnitProgressionChangeCosts() ?? []) resources.AddResourceLocally(cost.Category, cost.Id!, cost.Amount);
            // Reads from left to right: whether the rarity changes is compared with isNewRarity.
            // If the next step keeps the rarity, the left side is false, which ends the loop for a
            // star but not for a rarity.
            if (units.GetRarityForProgressionIndex(hero.GetNextProgressionLevel(), hero.Id) != units.GetRarity(hero.Id) == isNewRarity) break;
            units.AscentOrEvolveOrUnlockUnit(hero.Id);
        }
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowEvolveUnitScreenIfNecessary(hero, allowUndo, () => { });
    }
}
