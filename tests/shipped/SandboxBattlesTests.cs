/*
 * Builds battles of each sandbox kind from random armies and lets the computer play them without a
 * view. A table maps the name of a kind to a function that draws a configuration from a Random.
 * Source wraps such a function as a battle source, seeding the Random from the battle's seed, and
 * the builder turns the drawn configuration into one that can be played. Content and units are
 * shared by all tests.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

[Trait("Category", "Slow")]
public class SandboxBattlesTests
{
    private static readonly ContentBattleSource _source = new(1);
    /// <summary>
    /// Static fields are set in the order they are written, so this one has to stay below _source,
    /// which it reads.
    /// </summary>
    private static readonly IUnitProgression _units = ContentBattles.CreateUnitProgression(_source.Content, new UnitProgressionData());

    /// <summary>
    /// The entries are functions, so nothing is drawn until a battle is asked for. The order of
    /// draws within an entry matters: for survival the heroes come first, then a set from 1 to 6,
    /// since the upper bound of Next is excluded, then a number from 0 to 2. Swapping them changes
    /// the battles of all seeds.
    /// </summary>
    private static readonly Dictionary<string, Func<Random, ISandboxBattleConfig?>> _kinds = new()
    {
        ["pvp"] = random => new EndlessPvpBattleConfig(All(), null, ["C1_01", "C5_06"]) { Random = random }.GenerateSandboxBattleConfig(),
        ["guild boss"] = random => new EndlessGuildBossBattleConfig(All(), null) { Random = random }.GenerateSandboxBattleConfig(),
        ["survival"] = random => MockedSurvivalConfigurations.GetEndlessConfig(
            Draw(random, 12), MockedSurvivalConfigurations.GetBattleSetConfigDto($"survival_0{random.Next(1, 7)}", random.Next(3)), _units).GenerateSandboxBattleConfig(),
        ["waves"] = random => new EndlessWavesBattleConfig(Draw(random, 8), _source.Content.Config.battles.waves!, 0) { Random = random }.GenerateSandboxBattleConfig(),
        ["treasure beach"] = random => new EndlessTreasureBeachBattleConfig(All(), _source.Content.Config.battles.treasureBeach, 0) { Random = random }.GenerateSandboxBattleConfig(),
        ["territories"] = random => MockedSyncPvPConfigurations.GetSandboxTerritoriesConfig(
            "SyncPvp_Desert_01", 0, PlayerType.AI, [.. Draw(random, 5).Keys], null, PlayerType.AI, [.. Draw(random, 5).Keys], null, false),
        ["infested"] = random => MockedSyncPvPConfigurations.GetSandboxInfestedBattleConfig(
            _units, "SyncPvp_Arctic_02", 0, PlayerType.AI, [.. Draw(random, 5).Keys], null, PlayerType.AI, [.. Draw(random, 5).Keys], null, false),
        ["boosts"] = random => new SandboxBoostsBattleConfig("SyncPvp_Arctic_01", 0, Player(random), Player(random), _units.GetAllNpcsAtMaxLevel()),
        ["draft"] = random => new SandboxDraftBattleConfig("SyncPvp_Arctic_01", 0, Player(random), Player(random), _units.GetAllNpcsAtMaxLevel(), [1, 2], [1, 2]),
    };

    /// <summary>
    /// The theory gets just the names, so a new entry in the table is tested without further
    /// change.
    /// </summary>
    public static TheoryData<string> Kinds => [.. _kinds.Keys];

    /// <summary>The computer plays both sides to the end.</summary>
    [Theory, MemberData(nameof(Kinds))]
    public void BattlesOfAllKindsCanBePlayed(string kind)
    {
        for (var seed = 1; seed <= 10; seed++)
        {
            var result = HeadlessBattle.Play(new Source(_kinds[kind]), seed, verify: false);
            // Computers win no points, and waves may outlast them: such a battle ends at last without a winner.
            var isDecided = result.Failure == null || result.Turns > 50 && result.Failure.StartsWith("nobody wins");
            // An undecided battle passes only after more than 50 turns, and logged errors fail
            // even a battle that was won.
            Assert.True(isDecided && result.Errors.Count == 0, $"{result}\n{result.Failure}\n{string.Join('\n', result.Errors)}");
        }
    }

    /// <summary>An army without a place would wait beside the board, and its side could never be beaten.</summary>
    [Fact]
    public void BothArmiesOfAnInfestedBoardHaveAPlaceForEachUnit()
    {
        var battle = new Source(_kinds["infested"]).Create(1);
        // The largest single wave sets the need: with waves of 2, 5 and 3 units, a side must be
        // able to bring at least 5.
        foreach (var index in (TeamPlayerIndex[])[TeamPlayerIndex.Player1, TeamPlayerIndex.Player2])
            Assert.True(battle.GetMaxAmountOfUnitsToBring(null, TeamId.Team3, index) >= battle.UnitSpawningOverTime.Tiers.Max(tier => tier.Value.Max(wave => wave.Value.ToSpawn.Count)), $"{index}");
    }

    /// <summary>
    /// Takes no Random from the caller: the fixed seed gives each call the same order, and the huge
    /// count takes in all heroes.
    /// </summary>
    private static OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> All() => Draw(new(1), int.MaxValue);

    private static OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> Draw(Random random, int count)
    {
        // Machines of war are left out. ToArray makes a copy of its own, which Shuffle may reorder
        // in place.
        var heroes = _source.Content.Config.units.lineup.Keys.Where(id => !_units.IsMachineOfWar(id)).ToArray();
        random.Shuffle(heroes);
        // Take gives fewer when there are not that many heroes. The ordered dictionary keeps the
        // shuffled order.
        return new(heroes.Take(count).Select(id => KeyValuePair.Create((IUnitModel)new HotseatUnitModel(id, _units, UnitRarity.Rare), AutoBattleUnitPickPattern.Sometimes)));
    }

    /// <summary>
    /// Both players of a battle draw from one Random in turn, so their armies usually differ, but
    /// they may share heroes.
    /// </summary>
    private static SyncPvpConfiguration.SyncPvpPlayer Player(Random random) => new() { PlayerType = PlayerType.AI, Units = [.. Draw(random, 5).Keys] };

    private sealed class Source(Func<Random, ISandboxBattleConfig?> draw) : IBattleSource
    {
        /// <summary>
        /// A new Random for each call means that the same seed gives the same drawing, however
        /// often it is asked.
        /// </summary>
        public BattleConfiguration Create(int seed) => new BattleConfigBuilder(
            _units, new(_source.Content.Config, _source.Content.Tiles), new NullLogger(), id => _source.Content.Boards.Find(board => board.Id == id)).GetHotseatConfig(draw(new(seed))!);
    }
}
