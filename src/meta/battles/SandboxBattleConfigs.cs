using KalnBattle;

namespace KalnMeta;

/// <summary>A battle as a developer puts it together: any sides, units and options.</summary>
public interface ISandboxBattleConfig
{
    bool DeactivateActiveAbilitiesOnAI { get; set; }

    /// <summary>Added to all units, as if they wore something.</summary>
    UnitDynamicStats? FakeItemStats { get; }
    EnvironmentAbilities EnvironmentAbilities { get; set; }

    /// <summary>To whom some of the environment's abilities belong.</summary>
    Dictionary<EnvironmentAbilityConfiguration, TeamId> EnvironmentAbilityTeams { get; set; }
}

public abstract class ASandboxBattleConfig : ISandboxBattleConfig
{
    public bool DeactivateActiveAbilitiesOnAI { get; set; }
    public UnitDynamicStats? FakeItemStats { get; set; }
    public EnvironmentAbilities EnvironmentAbilities { get; set; } = new();
    public Dictionary<EnvironmentAbilityConfiguration, TeamId> EnvironmentAbilityTeams { get; set; } = [];
}

/// <param name="isRealUnits">The player's own, as they are.</param>
/// <param name="playerUnits">The first player's, and the second's.</param>
public sealed class SandboxPvpBattleConfig(
    string boardId, bool isRealUnits, PlayerType player1Type, PlayerType player2Type, List<List<IUnitModel>> playerUnits, int spawnpointSet,
    IUnitModel? mainPlayerMachineOfWar, IUnitModel? enemyPlayerMachineOfWar, IUnitModel? bossUnit) : ASandboxBattleConfig
{
    public readonly string BoardId = boardId;
    public readonly bool IsRealUnits = isRealUnits;
    public readonly PlayerType Player1Type = player1Type, Player2Type = player2Type;
    public readonly List<List<IUnitModel>> PlayerUnits = playerUnits;
    public readonly int SpawnpointSet = spawnpointSet;
    public readonly IUnitModel? MainPlayerMachineOfWar = mainPlayerMachineOfWar, EnemyPlayerMachineOfWar = enemyPlayerMachineOfWar, BossUnit = bossUnit;
}

/// <summary>Whether a unit fights in every battle that has room for it, or only when it is drawn.</summary>
public enum AutoBattleUnitPickPattern { Always = 0, Sometimes = 1 }

/// <summary>Draws one battle after another.</summary>
public interface IEndlessBattleConfig
{
    bool DisableTimeouts { get; set; }
    ISandboxBattleConfig GenerateSandboxBattleConfig();
}

public abstract class AEndlessBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? playerMachineOfWarUnits) : IEndlessBattleConfig
{
    private const int MaxUnits = 5;

    protected readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> PlayerUnits = playerUnits;
    protected readonly OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? PlayerMachineOfWarUnits = playerMachineOfWarUnits;

    public Random Random { protected get; init; } = new();
    public bool DisableTimeouts { get; set; }

    public abstract ISandboxBattleConfig GenerateSandboxBattleConfig();

    /// <summary>Those who always fight come first.</summary>
    protected List<IUnitModel> PickRandomPlayerUnits()
    {
        List<IUnitModel> picked = [];
        foreach (var pattern in (ReadOnlySpan<AutoBattleUnitPickPattern>)[AutoBattleUnitPickPattern.Always, AutoBattleUnitPickPattern.Sometimes])
        {
            var left = PlayerUnits.Where(unit => unit.Value == pattern).Select(unit => unit.Key).ToList();
            while (picked.Count < MaxUnits && left.Count > 0)
            {
                var index = Random.Next(left.Count);
                picked.Add(left[index]);
                left.RemoveAt(index);
            }
        }
        return picked;
    }
}

/// <summary>Both sides are drawn from the same units.</summary>
public sealed class EndlessPvpBattleConfig(
    OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> playerUnits, OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern>? playerMachineOfWarUnits,
    List<string> boards) : AEndlessBattleConfig(playerUnits, playerMachineOfWarUnits)
{
    private readonly List<string> _boards = boards;

    public override ISandboxBattleConfig GenerateSandboxBattleConfig()
    {
        List<List<IUnitModel>> sides = [PickRandomPlayerUnits(), PickRandomPlayerUnits()];
        return new SandboxPvpBattleConfig(_boards[Random.Next(_boards.Count)], isRealUnits: false, PlayerType.AI, PlayerType.AI, sides, spawnpointSet: 0, null, null, null);
    }
}
