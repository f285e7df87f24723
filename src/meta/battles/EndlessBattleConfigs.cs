/*
 * Generates random battle configurations one after another, for matches between two sides, guild
 * bosses, survival, treasure beach and waves. The base class holds the player's units with their
 * pick patterns and the one Random that the helpers draw from. Each sealed class overrides
 * GenerateSandboxBattleConfig: it picks units with PickRandomPlayerUnits, adds its own board, boss
 * or waves, and wraps them in a new sandbox config. Within this code a call changes only the state
 * of Random, so any number of battles can be requested. A list given to Draw must not be empty,
 * since the index would then be -1 and the lookup would throw.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Whether a unit fights in every battle that has room for it, or only when it is drawn.</summary>
public enum AutoBattleUnitPickPattern { Always = 0, Sometimes = 1 }

/// <summary>Draws battles that follow each other without end, for tests.</summary>
public interface IEndlessBattleConfig
{
    bool DisableTimeouts { get; set; }
    ISandboxBattleConfig GenerateSandboxBattleConfig();
}

/// <param name="playerMachineOfWarUnits">The player's machines of war; null for battles without them.</param>
public abstract class AEndlessBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? playerMachineOfWarUnits) : IEndlessBattleConfig
{
    /// <summary>
    /// The limit for one side, counting units of both patterns together.
    /// </summary>
    private const int MaxUnits = 5;

    protected readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> PlayerUnits = playerUnits;
    protected readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? PlayerMachineOfWarUnits = playerMachineOfWarUnits;

    /// <summary>
    /// Can only be set at construction. A Random with a seed makes a series of battles repeatable,
    /// but only while the draws keep their order: a draw that is added or moved changes what comes
    /// after it.
    /// </summary>
    public Random Random { protected get; init; } = new();
    public bool DisableTimeouts { get; set; }

    public abstract ISandboxBattleConfig GenerateSandboxBattleConfig();

    /// <summary>Draws the player's units. Those that always fight come first.</summary>
    protected List<IUnitModel> PickRandomPlayerUnits()
    {
        List<IUnitModel> picked = [];
        // Units that are drawn only sometimes fill the places that the first pass leaves. With
        // three units marked Always and four marked Sometimes, all three are picked and then two
        // of the four. With six marked Always, five of them are picked at random and the second
        // pass adds none.
        foreach (var pattern in (ReadOnlySpan<AutoBattleUnitPickPattern>)[AutoBattleUnitPickPattern.Always, AutoBattleUnitPickPattern.Sometimes])
        {
            var left = GetUnits(PlayerUnits, pattern);
            while (picked.Count < MaxUnits && left.Count > 0)
            {
                var index = Random.Next(left.Count);
                picked.Add(left[index]);
                // Keeps a unit from being picked twice for one side, and makes the loop end when
                // fewer units than places exist. The list is a copy, so PlayerUnits still has the
                // unit for the next battle.
                left.RemoveAt(index);
            }
        }
        return picked;
    }

    /// <summary>Draws a machine of war. One that fights only sometimes is preferred when it is drawn: otherwise one that always fights would leave it no battle.</summary>
    protected IUnitModel? PickRandomPlayerMachineOfWarUnit()
    {
        if (PlayerMachineOfWarUnits == null) return null;
        var machines = GetUnits(PlayerMachineOfWarUnits, AutoBattleUnitPickPattern.Sometimes);
        if (machines.Count == 0) machines = GetUnits(PlayerMachineOfWarUnits, AutoBattleUnitPickPattern.Always);
        // A dictionary without machines gives null, just as a missing dictionary does. Draw can't
        // be called then, because it needs at least one choice.
        return machines.Count > 0 ? Draw(machines) : null;
    }

    /// <param name="first">The first index that is drawn, because earlier battles are too easy. It is ignored when there are no later ones.</param>
    protected T Draw<T>(List<T> choices, int first = 0) => choices[Random.Next(Math.Min(first, choices.Count - 1), choices.Count)];

    /// <summary>
    /// Makes a new list at each call, in the order of the dictionary, so callers may remove entries
    /// from it.
    /// </summary>
    private static List<IUnitModel> GetUnits(OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units, AutoBattleUnitPickPattern pattern) =>
        [.. units.Where(unit => unit.Value == pattern).Select(unit => unit.Key)];
}

/// <summary>Battles whose two sides are drawn from the same units.</summary>
public sealed class EndlessPvpBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? playerMachineOfWarUnits,
    List<string> boards) : AEndlessBattleConfig(playerUnits, playerMachineOfWarUnits)
{
    private readonly List<string> _boards = boards;

    public override ISandboxBattleConfig GenerateSandboxBattleConfig()
    {
        // Two separate draws from the same pool, so a unit can stand on both sides. Up to the
        // limit of five, units marked Always do so in each battle.
        List<List<IUnitModel>> sides = [PickRandomPlayerUnits(), PickRandomPlayerUnits()];
        return new SandboxPvpBattleConfig(Draw(_boards), isRealUnits: false, PlayerType.AI, PlayerType.AI, sides, spawnpointSet: 0, null, null, null);
    }
}

/// <summary>A boss and its helpers.</summary>
public sealed record EndlessGuildBossSetup(string Id, string BoardId, string BossUnitId, string? SummonUnitId = null, string? ExtraUnit = null, string? ExtraUnit2 = null);

public sealed class EndlessGuildBossBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? playerMachineOfWarUnits)
    : AEndlessBattleConfig(playerUnits, playerMachineOfWarUnits)
{
    /// <summary>
    /// The same numbers go into each boss battle, so the setups differ only in their units and ids.
    /// </summary>
    private const int Health = 25000, RemainingHealth = 24000, Rounds = 5;

    /// <summary>Each boss alone, and with helpers of every kind.</summary>
    public static readonly IReadOnlyList<EndlessGuildBossSetup> GuildBossTestSetups =
    [
        .. from boss in new[] { "ferrantBossHestovar", "aveshiNpc1Guardian", "vharrBossVanthrask", "grukksNpc7Dovoz", "vharrNpc4Warrior" }
           from helpers in new (string? Summon, string? Extra, string? Extra2)[]
           {
               default, (null, "ferrantNpc1Vanguard", null), (null, "ferrantNpc1Vanguard", "ferrantNpc2Ferrocant"), (null, "ferrantNpc3Voltacant", "ferrantNpc3Voltacant"),
               (null, "vharrNpc1Vrikkel", "vharrNpc2GnawerSwarm"), (null, "grukksNpc1Zibb", "grukksNpc2GrukkBoy"), (null, "belvoraNpc1Guardsman", "belvoraNpc2Quoncannon"),
               (null, "skorrNpc1Warrior", null), ("vharrNpc2GnawerSwarm", null, null), ("vharrNpc1Vrikkel", "vharrNpc1Vrikkel", null), ("ferrantNpc1Vanguard", "ferrantNpc2Ferrocant", "skorrNpc1Warrior"),
           }
           select new EndlessGuildBossSetup(string.Join('_', new[] { boss, helpers.Summon, helpers.Extra, helpers.Extra2 }.OfType<string>()), "GB_Hestovar_01", boss, helpers.Summon, helpers.Extra, helpers.Extra2),
    ];

    /// <summary>
    /// Draws evenly from 55 setups: five bosses times eleven rows of helpers. The default row has
    /// only nulls and stands for the boss alone, so the id of that setup is just the boss's id. Ids
    /// join the names without their roles, so a new row with the same names in other roles would
    /// repeat an id.
    /// </summary>
    public override ISandboxBattleConfig GenerateSandboxBattleConfig() => GetSandboxBattleConfig(GuildBossTestSetups[Random.Next(GuildBossTestSetups.Count)]);

    /// <summary>
    /// Takes a given setup, so one boss can be tested on purpose, while the player's units are
    /// still drawn at each call. Extra units that are null or empty are dropped, which leaves an
    /// empty list for a boss alone; the same unit named twice stays in the list twice. The summon
    /// is passed on as it is, null included.
    /// </summary>
    public SandboxGuildBossBattleConfig GetSandboxBattleConfig(EndlessGuildBossSetup setup) => new(
        setup.BoardId, PlayerType.AI, PickRandomPlayerUnits(), PickRandomPlayerMachineOfWarUnit(), setup.BossUnitId, setup.SummonUnitId, null, Health, RemainingHealth, Rounds, spawnPointSetIndex: 0,
        null, [.. new[] { setup.ExtraUnit, setup.ExtraUnit2 }.Where(unit => !string.IsNullOrEmpty(unit)).OfType<string>()], null);
}

/// <inheritdoc cref="SandboxSurvivalBattleConfig"/>
public sealed class EndlessSurvivalBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<string, IUnitModel> allPlayerUnits, OrderedDictionary<string, IUnitModel> allAvailableUnits,
    OrderedDictionary<Rarity, OrderedDictionary<string, IUnitModel>> allUnitsThePlayerOwnsAtAllRarities, BattleSetConfigDto wavesConfigDto) : AEndlessBattleConfig(playerUnits, null)
{
    public readonly OrderedDictionary<string, IUnitModel> AllPlayerUnits = allPlayerUnits, AllAvailableUnits = allAvailableUnits;
    public readonly OrderedDictionary<Rarity, OrderedDictionary<string, IUnitModel>> AllUnitsThePlayerOwnsAtAllRarities = allUnitsThePlayerOwnsAtAllRarities;
    private readonly BattleSetConfigDto _wavesConfigDto = wavesConfigDto;

    /// <summary>
    /// Only the player's picked units change from one battle to the next. The dictionaries are
    /// handed over by reference, so all battles of this config share them.
    /// </summary>
    public override ISandboxBattleConfig GenerateSandboxBattleConfig() =>
        new SandboxSurvivalBattleConfig(PlayerType.AI, PickRandomPlayerUnits(), AllUnitsThePlayerOwnsAtAllRarities, AllPlayerUnits, _wavesConfigDto, AllAvailableUnits);
}

public sealed class EndlessTreasureBeachBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, TreasureBeachConfigDto treasureBeachConfigDto, int minTierIndex) : AEndlessBattleConfig(playerUnits, null)
{
    private readonly TreasureBeachConfigDto _treasureBeachConfigDto = treasureBeachConfigDto;
    private readonly int _minTierIndex = minTierIndex;

    public override ISandboxBattleConfig GenerateSandboxBattleConfig()
    {
        // Works from the inside out: the track gives the tiers, the tier gives the battles, and
        // one of these is drawn. The tier must have a list of battles, because Draw reads its
        // count.
        var battle = Draw(Draw(Draw(_treasureBeachConfigDto.tracks, _minTierIndex).tiers, _minTierIndex).battles!);
        return new SandboxTreasureBeachBattleConfig(PlayerType.AI, PickRandomPlayerUnits(), battle);
    }
}

public sealed class EndlessWavesBattleConfig(OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, WavesConfigDto wavesConfigDto, int minTierIndex)
    : AEndlessBattleConfig(playerUnits, null)
{
    private readonly WavesConfigDto _wavesConfigDto = wavesConfigDto;
    private readonly int _minTierIndex = minTierIndex;

    public override ISandboxBattleConfig GenerateSandboxBattleConfig()
    {
        // The track and the battle are drawn freely, but the tier has a lower bound. With five
        // tiers and a bound of 2, indexes 2 to 4 are possible. With only two tiers the bound is
        // cut to 1, so the last tier is drawn each time.
        var battle = Draw(Draw(Draw(_wavesConfigDto.tracks).tiers, _minTierIndex).battles);
        // Besides the units picked for this battle, the config receives a new list of all the
        // player's units, whether picked or not.
        return new SandboxWavesBattleConfig(PlayerType.AI, PickRandomPlayerUnits(), [.. PlayerUnits.Keys], battle);
    }
}
