/*
 * Fills result screens with invented battles, so that they can be looked at in the gallery without
 * a fight. Open picks a sheet by its index, makes the menus and runs the sheet's action, which
 * creates a screen, initialises it and shows it with heroes, loot and progress from the helpers.
 * The controls write into fields of the page, which the last sheet reads when it is opened. The
 * newest screen is kept in a static field, so that Close can hide it as the action of its buttons.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The base of pages with the results of battles: one kind on each sheet, with all that it can show.</summary>
internal abstract class EndScreenPage : GalleryPage
{
    /// <summary>The number of the first rewards, which are always the same.</summary>
    protected const int UsualLoot = 8;

    /// <summary>
    /// Results goes through this list in order and starts again at its end: of 16 heroes, those at
    /// index 0, 5, 10 and 15 are sarmaAlmoric.
    /// </summary>
    private static readonly (string Id, int Level, UnitRarity Rarity, int Stars)[] _heroes =
        [("sarmaAlmoric", 14, UnitRarity.Epic, 3), ("belvoraPellion", 9, UnitRarity.Uncommon, 2), ("skorrWarden", 11, UnitRarity.Rare, 1), ("vethruCorruskar", 12, UnitRarity.Rare, 3),
            ("sarmaVessant", 6, UnitRarity.Common, 1)];

    private static readonly (string Id, string Faction)[] _looks =
        [("sarmaAlmoric", "Sarmanites"), ("sarmaVessant", "Sarmanites"), ("belvoraPellion", "BelvoraOrdovar"), ("skorrWarden", "Skorrani"), ("vethruCorruskar", "Vethrune"), ("vethruQuellor", "Vethrune"),
            ("skorrKrawlik", "Skorrani"), ("nhorvCaldrek", "Nhorvane"), ("gorruRhovan", "Gorrumine"), ("azvarMarrowin", "Azvarene"), ("mirelVindrel", "Mirellan")];

    private static readonly UnitXp _full = new() { CurrentLevel = new(50), MaxLevel = new(50) };

    protected abstract (string Title, Action<MenuSystems> Open)[] Sheets { get; }

    /// <summary>Controls that change the last sheet, or all of them.</summary>
    protected virtual DebugElement[] Controls => [];

    protected virtual bool ControlsAll => false;

    /// <summary>Whether the sheets have a dark ground, for results that lie over a board in the game.</summary>
    protected virtual bool HasGround => false;

    public override void Open(GallerySheet sheet)
    {
        if (HasGround) sheet.Ground();
        UnitArt.Know([.. _looks.Select(unit => new UnitConfiguration { Id = unit.Id, Faction = unit.Faction })]);
        sheet.Count = Sheets.Length;
        // An index past the end leads to the last sheet.
        var (title, open) = Sheets[Math.Min(sheet.Index, Sheets.Length - 1)];
        (sheet.Caption, sheet.Bare) = (title, true);
        if (ControlsAll || sheet.Index == Sheets.Length - 1) sheet.Controls = [new DebugButton("Again", sheet.Again), .. Controls];
        open(CreateMenus());
    }

    /// <summary>
    /// Shared by all pages with this base, so Close hides the newest screen, whichever page made
    /// it.
    /// </summary>
    private static Screen? _open;

    protected static T Create<T>(MenuSystems menus) where T : Screen
    {
        // The screen starts from an empty object, not a prefab, and gets the menus before the
        // caller shows anything on it.
        var screen = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        screen.Init(menus);
        _open = screen;
        return screen;
    }

    /// <summary>Closes the open result, as its buttons do after a battle. In the gallery they lead nowhere else.</summary>
    protected static void Close()
    {
        if (_open != null) _open.Hide();
    }

    /// <summary>Returns the bonus of a live event for experience.</summary>
    protected static List<AModifier> MoreExperience(bool isOn) => isOn ? [new Modifier_UnitXp(new() { type = ModifierType.unitXp }, "test", _ => true)] : [];

    /// <summary>Returns live events with double gold.</summary>
    protected static ILiveEventsProgression MoreGold(bool isOn) => TestDouble.New<TestLiveEventsProgression>(it =>
    {
        if (isOn) it.AddDoubleGoldEvent();
    }).Object;

    /// <summary>
    /// Makes a hero that answers by the name of the member asked for; getters of properties arrive
    /// with the prefix "get_". The power follows from the level, so level 10 gives 1370. A screen
    /// that needs a real value from another member needs another case here.
    /// </summary>
    protected static IUnitModel Unit(string id, int level = 10, UnitRarity rarity = UnitRarity.Rare, int stars = 2, bool isMachine = false) => Answers.Create<IUnitModel>((question, _) => question switch
    {
        "get_" + nameof(IUnitModel.Id) or "get_" + nameof(IUnitModel.VisualId) => id,
        "get_" + nameof(IUnitModel.UnitId) => new UnitConfigId(id, level, false),
        nameof(IUnitModel.GetXp) => Xp(level, 40),
        nameof(IUnitModel.GetRarity) => rarity,
        nameof(IUnitModel.GetCurrentStarLevel) => stars,
        nameof(IUnitModel.GetPower) => level * 137,
        nameof(IUnitModel.GetProperties) => new UnitProperties(),
        nameof(IUnitModel.IsMachineOfWar) => isMachine,
        _ => null,
    });

    /// <summary>
    /// The points needed grow with the level: 190 at level 9, 240 at level 14. HasNextLevel is
    /// always true here, so heroes at their highest level take _full instead.
    /// </summary>
    protected static UnitXp Xp(int level, int points) => new() { CurrentLevel = new(level), CurrentXp = points, MaxXpForLevel = 100 + level * 10, HasNextLevel = true, MaxLevel = new(50) };

    /// <param name="rising">The number of heroes that reach another level, from the second on.</param>
    /// <param name="grown">The number of heroes at the end of the list that have no level left to reach.</param>
    protected static (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) Results(int count, int dead, bool machine = false, int rising = 1, int grown = 0)
    {
        // The fallen are the last in the list: with five heroes and one dead, index 4 has no
        // health left, and those before it have 90, 76, 62 and 48 of 100. A count of 0 gives an
        // empty list.
        List<UnitEndResult> heroes = [.. Enumerable.Range(0, count).Select(i =>
        {
            // With rising at 2, the heroes at index 1 and 2 go up a level. The first never does,
            // however high the number.
            var (id, level, rarity, stars) = _heroes[i % _heroes.Length];
            var rises = i > 0 && i <= rising;
            // A rising hero ends with 12 points in the next level. The second hero, at level 9,
            // has 49 of 190 points; the missing 141 and those 12 make the gain of 153. Heroes who
            // don't rise go from 40 + 9i to 90 + 9i, a gain of 50.
            UnitEndResult result = new()
            {
                UnitId = id, UnitModel = Unit(id, level, rarity, stars), MaxHP = 100, RemainingHP = i >= count - dead ? 0 : 90 - i * 14, IsDead = i >= count - dead,
                XpBefore = Xp(level, 40 + i * 9), XpAfter = Xp(level + (rises ? 1 : 0), rises ? 12 : 90 + i * 9), TotalXpGained = rises ? 153 : 50,
            };
            // This comes last, so that a hero counted as both rising and grown gains nothing.
            if (i >= count - grown) (result.XpBefore, result.XpAfter, result.TotalXpGained) = (_full, _full, 0);
            return result;
        })];
        return (heroes, machine ? new() { UnitId = "gunMachine", UnitModel = Unit("gunMachine", isMachine: true) } : null);
    }

    /// <summary>Returns an answer after some seconds, as a server would.</summary>
    protected static Task<T> AnswerAfter<T>(int seconds, T answer)
    {
        if (seconds == 0) return Task.FromResult(answer);
        TaskCompletionSource<T> coming = new();
        // The wait runs on an object of its own, so it doesn't depend on the screen, which may be
        // hidden before the seconds are over.
        new SceneObject("Server").Add<CallbackGameObject>().Run(Wait());
        return coming.Task;

        IEnumerator Wait()
        {
            yield return new WaitSeconds(seconds);
            coming.SetResult(answer);
        }
    }

    protected static LootResult Loot(bool lightning = false, bool large = true)
    {
        List<LootReward> rewards =
        [
            new() { Reward = Reward.ForResource(ResourceType.gold, 1250), Source = LootSource.Base }, new() { Reward = Reward.ForUpgrade("upgHpR009", 1), Source = LootSource.Base },
            new() { Reward = Reward.ForUpgrade("upgDmgC003", 2), Source = LootSource.Base }, new() { Reward = Reward.ForResource(ResourceType.gems, 5), Source = LootSource.Star3 },
        ];
        // These four bring the list to the eight of UsualLoot, so that number must change with
        // them.
        if (large) rewards.AddRange([new() { Reward = Reward.ForXpBook("xpBookUncommon", 3), Source = LootSource.Chance },
            new() { Reward = Reward.ForResource(ResourceCategory.Shards, "skorrWarden", 4), Source = LootSource.Star2 }, new() { Reward = Reward.ForUpgrade("upgArmE013", 1), Source = LootSource.Base },
            new() { Reward = Reward.ForResource(ResourceType.gold, 200), Source = LootSource.LiveEvent, AdditionalLootSourceData = TestLiveEventsProgression.CreateMoreGold(100) }]);
        // Added at the end, so that the other rewards keep their indexes, by which the last sheet
        // cuts the list. With three rewards chosen there, a lightning victory shows the first
        // three and this one.
        if (lightning) rewards.Add(new() { Reward = Reward.ForResource(ResourceType.gold, 300), Source = LootSource.LightningVictory });
        return new() { Rewards = rewards };
    }

    /// <summary>Returns random rewards for longer lists.</summary>
    protected static IEnumerable<LootReward> MoreLoot(int count) =>
        Enumerable.Range(0, Math.Max(0, count)).Select(_ => new LootReward { Reward = Reward.ForUpgrade(BaseTest.SomeRandomUpgradeId(), 3), Source = LootSource.Chance });
}

/// <summary>Shows the results of campaign battles, campaign events, arena battles and friendly matches.</summary>
internal sealed class BattleEndPage : EndScreenPage
{
    public override string Name => "end";
    public override int Order => 61;

    /// <summary>The points of a campaign event for a chest.</summary>
    private const int PointsOfChest = 30;

    /// <summary>
    /// Here _heroes is how many take part, not the base's private list of the same name. _place
    /// counts from 1 and is passed on less one, so that the first place becomes position 0.
    /// </summary>
    private int _heroes = 5, _dead = 1, _stars = 2, _rising = 1, _loot = 8, _winsLeft = 3, _places = 27, _place = 101, _rating = 24, _borrowed, _grown, _lateness;
    private bool _isWon = true, _isLightning, _hasMachine, _canRetry = true, _isArena, _isEvent, _bringsHero, _isSeasonOver, _hasMoreXp, _hasMoreGold, _hasBonus = true, _reachesChest = true;

    /// <summary>
    /// A setter only stores its value, which reaches a screen when the last sheet is next opened.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Heroes", 0, 20, () => _heroes, to => _heroes = to), new DebugNumber("Fallen", 0, 20, () => _dead, to => _dead = to), new DebugNumber("Stars", 1, 3, () => _stars, to => _stars = to),
        new DebugToggle("Won", () => _isWon, to => _isWon = to), new DebugToggle("At lightning speed", () => _isLightning, to => _isLightning = to),
        new DebugToggle("With a machine", () => _hasMachine, to => _hasMachine = to), new DebugNumber("Rising in level", 0, 20, () => _rising, to => _rising = to),
        new DebugNumber("At their highest level", 0, 20, () => _grown, to => _grown = to), new DebugNumber("Loot", 0, 30, () => _loot, to => _loot = to), new DebugToggle("A hero joins after it", () => _bringsHero, to => _bringsHero = to),
        new DebugToggle("May begin anew", () => _canRetry, to => _canRetry = to), new DebugNumber("Wins left today", -1, 5, () => _winsLeft, to => _winsLeft = to) { Note = "-1: as many as one likes." },
        new DebugToggle("In a campaign event", () => _isEvent, to => _isEvent = to), new DebugNumber("Borrowed heroes there", 0, 5, () => _borrowed, to => _borrowed = to),
        new DebugToggle("More points by an offer", () => _hasBonus, to => _hasBonus = to), new DebugToggle("The next chest is reached", () => _reachesChest, to => _reachesChest = to),
        new DebugToggle("In the arena", () => _isArena, to => _isArena = to), new DebugNumber("Places gained there", -99, 99, () => _places, to => _places = to),
        new DebugNumber("New place", 1, 500, () => _place, to => _place = to), new DebugNumber("Points gained there", -200, 200, () => _rating, to => _rating = to),
        new DebugNumber("Seconds until the new place is known", 0, 9, () => _lateness, to => _lateness = to),
        new DebugToggle("Its season is over", () => _isSeasonOver, to => _isSeasonOver = to), new DebugToggle("More experience", () => _hasMoreXp, to => _hasMoreXp = to) { Note = "By a live event." },
        new DebugToggle("More gold", () => _hasMoreGold, to => _hasMoreGold = to) { Note = "By another one." },
    ];

    /// <summary>
    /// The list is built anew at each access, but an action runs only when its sheet is opened.
    /// Open gives the controls to the last sheet, so the one that reads them must stay at the end.
    /// </summary>
    protected override (string Title, Action<MenuSystems> Open)[] Sheets =>
    [
        ("Victory", menus => Create(menus).ShowVictory(2, false, 6, Results(4, 1), Loot(), "campaign1", 3, false, Close, Close, null, CampaignType.Standard, null, null)),
        ("Lightning victory", menus => Create(menus).ShowVictory(3, true, 6, Results(5, 0, machine: true), Loot(lightning: true), "elite1", 3, false, Close, Close, null, CampaignType.Elite, Tokens, null)),
        ("Defeat", menus => Create(menus).ShowDefeat(Results(5, 5), LootResult.Empty(), "campaign1", 3, false, Close, Close, null, CampaignType.Standard, null, null)),
        ("Campaign event", menus => Create(menus).ShowEventVictory(3, false, 6, Results(5, 0), Loot(large: false), false, 6, Close, Close, Tokens, null,
            Before(hasBonus: true, reachesChest: true), After(reachesChest: true))),
        ("Arena", menus => Create(menus).ShowPvp(true, Results(5, 2), new()
        {
            PlayerName = "Aldery", Avatar = AvatarData.CreateDefault(), LeagueVisualId = "Gold", RatingChange = 24, OldPosition = 214, IsSeasonStillRunning = true, NewPosition = Task.FromResult(187), LootResult = Loot(),
        }, Close, null)),
        ("Friendly match", menus => Create(menus).ShowFriendly(false, Results(5, 5), AvatarData.CreateDefault(), "Aldery", "", Close, Close, true, false, null)),
        ("Nobody fought", menus => Win(menus, Results(0, 0))),
        ("One hero", menus => Win(menus, Results(1, 0))),
        ("A crowd", menus => Win(menus, Results(16, 3, machine: true))),
        ("As the controls say", menus =>
        {
            // The rewards that the result explains by itself are always there, even if few rewards are chosen.
            LootResult loot = new()
            {
                Rewards = [.. Loot(_isLightning && _isWon).Rewards.Where((it, i) => i < _loot || it.Source == LootSource.LightningVictory || _hasMoreGold && it.Source == LootSource.LiveEvent), .. MoreLoot(_loot - UsualLoot)],
            };
            // The controls allow more fallen than heroes, so the number is cut: 20 fallen of 5
            // become 5.
            var results = Results(_heroes, Math.Min(_heroes, _dead), _hasMachine, _rising, _grown);
            // The list of modifiers is new at each opening, so borrowed heroes added to it below
            // don't pile up.
            var (modifiers, events, tokens) = (MoreExperience(_hasMoreXp), MoreGold(_hasMoreGold), TestCampaignTokenProgression.CreateMockedCampaignTokenProgression(_winsLeft));
            // If a hero joins, leaving the result opens the unlock screen with a unit of level 1
            // and doesn't call Close.
            var goOn = _bringsHero ? () => menus.unlockUnit.Get()!.Show(Unit("sarmaVessant", 1, UnitRarity.Epic, 1)) : (Action)Close;
            // If several switches are on, the arena goes before the event, and both before the
            // usual campaign. Place 101 with 27 places gained gives the new position 100 and the
            // old position 127. Place 10 with 99 lost would give -90, which is raised to 0.
            if (_isArena) Create(menus, events).ShowPvp(_isWon, results, new()
            {
                PlayerName = "Aldery", Avatar = AvatarData.CreateDefault(), LeagueVisualId = "Gold", RatingChange = _rating, OldPosition = Math.Max(0, _place - 1 + _places), IsSeasonStillRunning = !_isSeasonOver,
                NewPosition = AnswerAfter(_lateness, _place - 1), LootResult = loot,
            }, goOn, modifiers);
            else if (_isEvent)
            {
                var borrowed = results.Heroes.Take(_borrowed).ToList();
                // A borrowed hero earns nothing, even one who was to rise in level. The list holds
                // the same objects as the results, so this changes what the screen is given.
                foreach (var hero in borrowed) (hero.XpAfter, hero.TotalXpGained) = (hero.XpBefore, 0);
                // The modifiers go by unit id. At most five heroes can be borrowed, and the first
                // five have different ids, so none is named twice.
                modifiers.AddRange(borrowed.Select(hero => new Modifier_BorrowedUnit(hero.UnitId)));
                if (_isWon) Create(menus, events).ShowEventVictory(_stars, _isLightning, 6, results, loot, !_canRetry, 6, goOn, Close, tokens, modifiers, Before(_hasBonus, _reachesChest, _stars, _isLightning), After(_reachesChest));
                else Create(menus, events).ShowEventDefeat(results, loot, !_canRetry, 6, goOn, Close, tokens, modifiers);
            }
            else if (_isWon) Create(menus, events).ShowVictory(_stars, _isLightning, 6, results, loot, "campaign1", 3, !_canRetry, goOn, Close, null, CampaignType.Standard, tokens, modifiers);
            else Create(menus, events).ShowDefeat(results, loot, "campaign1", 3, !_canRetry, goOn, Close, null, CampaignType.Standard, tokens, modifiers);
        }),
    ];

    /// <summary>
    /// Works backwards from the end: the bar starts at the final points less the whole score, bonus
    /// included, so that the two states differ by just the points listed. The number of stars is
    /// used for mastery as well.
    /// </summary>
    private static BattleEndCampaignEventsProgressBarSection.ShowViewData Before(bool hasBonus, bool reachesChest, int stars = 3, bool isLightning = false)
    {
        CampaignEventBattleScoreBreakdown score = new()
        {
            @base = 5, pointsFromStars = stars, starsReached = stars, pointsFromMastery = stars, masteryReached = stars, lightningVictory = isLightning ? 3 : 0, bonus = hasBonus ? 5 : 0,
        };
        return new(Progress(PointsAfter(reachesChest) - score.Sum(excludeBonus: false)), Chest("star"), "campaign_event", "Offers/Offer_campaign4_Title", score, null);
    }

    /// <summary>
    /// If the chest is reached, the points are 30, a reward can be claimed and the hero chest is
    /// shown; otherwise there are 25 points and still the star chest.
    /// </summary>
    private static BattleEndCampaignEventsProgressBarSection.AnimateProgressBarViewData After(bool reachesChest) =>
        new(Progress(PointsAfter(reachesChest), reachesChest), Chest(reachesChest ? "hero" : "star"), "campaign_event");

    private static int PointsAfter(bool reachesChest) => reachesChest ? PointsOfChest : PointsOfChest - 5;

    private static PossibleChestReward Chest(string type) => new() { ChestType = type, ChestId = new(type == "star" ? "chestStar" : "chestHero") };

    /// <summary>
    /// Serves the sheets that differ only in their team; stars, loot and campaign stay the same.
    /// </summary>
    private static void Win(MenuSystems menus, (List<UnitEndResult>, UnitEndResult?) results) =>
        Create(menus).ShowVictory(3, false, 6, results, Loot(), "campaign1", 3, false, Close, Close, null, CampaignType.Standard, null, null);

    private static ICampaignTokenProgression? Tokens => TestCampaignTokenProgression.CreateMockedCampaignTokenProgression(3);

    private static TieredProgressRewardsProgress Progress(int points, bool hasReward = false) => new()
    {
        CurrentProgression = new() { progressOnLevel = points }, UncappedProgression = new() { progressOnLevel = points }, UncappedProgressionIsEndless = true, HasClaimableReward = hasReward,
        RatingDeltas = [PointsOfChest, 2 * PointsOfChest],
    };

    /// <summary>The player whose campaign is asked for when a result is left.</summary>
    private static LocalPlayer? _player;

    /// <summary>
    /// The player is set before the screen is made, as Init receives the menus, and Initialize runs
    /// before the caller shows a result.
    /// </summary>
    private static BattleEndScreen Create(MenuSystems menus, ILiveEventsProgression? liveEvents = null)
    {
        // The content is loaded for the first screen only; later ones share this player.
        _player ??= new(GameContent.Load(Path.GetDirectoryName(ContentFolder.Of("game"))!), folder: null);
        menus.Player = _player.Progression;
        // Whatever campaign and battle are asked for, the answer is a battle that costs 6 stamina.
        // Other questions get null.
        var campaigns = Answers.Create<ICampaignProgressions>((question, _) => question == nameof(ICampaignProgressions.GetCampaign)
            ? Answers.Create<ICampaignProgression>((asked, _) => asked == nameof(ICampaignProgression.GetCampaignBattle) ? new CampaignConfigDto { staminaCost = 6 } : null) : null);
        // Any question gets the same two tips, one with a link and one without, so that a defeat
        // shows both forms.
        var tips = Answers.Create<IDefeatTipsUtil>((_, _) =>
            new List<DefeatTip> { new() { Text = "Raise the level of your heroes", Icon = "Growth", GoToLink = "HeroDetails" }, new() { Text = "Bring heroes who strike from afar", Icon = "Aim" } });
        var screen = Create<BattleEndScreen>(menus);
        screen.Initialize(campaigns, liveEvents, null, null, null, tips, null);
        return screen;
    }
}
