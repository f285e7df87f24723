/*
 * Builds a complete battle configuration from fixed values: two human players in opposing teams,
 * the rules for damage, effects and targeting, and the numbers of a few triggered abilities. Get
 * joins these with the board, tiles and units of the caller. CreatePlayers also serves TestBattle,
 * which puts the same two players into a battle made from game content.
 */
namespace KalnBattle;

/// <summary>Creates a battle of two human players on a board, as the base of test battles.</summary>
public static class SampleBattle
{
    private const int Ammo = 5;

    /// <summary>
    /// The ids run from 0 without gaps. TestBattle.AddEnvironmentAbility relies on this when it
    /// takes the number of players, here 2, as the id of the next one.
    /// </summary>
    private static readonly PlayerId _first = (PlayerId)0, _second = (PlayerId)1;

    /// <summary>
    /// A null value marks an ability that has no number; its Constant is then not read.
    /// </summary>
    private static readonly (TriggeredAbilityType Ability, AbilityConstantType Constant, string? Value)[] _abilities =
    [
        (TriggeredAbilityType.DryBushDefenseBonus, AbilityConstantType.DefenseBonus, "10"), (TriggeredAbilityType.DryBushFireSpread, AbilityConstantType.spreadProbability, "10"),
        (TriggeredAbilityType.ShrubDefenseBonus, AbilityConstantType.DefenseBonus, "10"), (TriggeredAbilityType.SpiderWebDefenseBonus, AbilityConstantType.DefenseBonus, "10"),
        (TriggeredAbilityType.SwampBlockMovement, AbilityConstantType.DefenseBonus, "-10"), (TriggeredAbilityType.FirstAidHeal, AbilityConstantType.HealPercentage, "1"),
        (TriggeredAbilityType.EnvFireTileDamage, AbilityConstantType.hpPct, "20"), (TriggeredAbilityType.BrokenIce, default, null),
    ];

    /// <param name="universe">All types of tiles that the board can use.</param>
    /// <param name="units">The units; null when they are added later.</param>
    public static BattleConfiguration Get(IReadOnlyList<TileConfiguration> universe, BoardConfiguration board, List<PredefinedUnits>? units, bool noAutomaticUnitTurnsMode)
    {
        BattleConfiguration battle = new()
        {
            Board = board.GetBattleConfigVersion(), NoAutomaticUnitTurns = noAutomaticUnitTurnsMode, IsTestBattle = true, Player = CreatePlayers(),
            Tiles = [.. universe.Select(tile => tile.GetBattleConfigVersion())], SpawnPointSetIndex = 0, DefaultActiveAbility = ActiveAbilityType.NormalAttack,
            Damage = new() { ArmorPercentage = 50, ElevationBonus = 50, KnockbackPercentage = 10, RangedInMeleeReductionPercentage = -50 },
            Effect = new() { PinnedDmgReductionPct = 30, PinnedMovementReduction = 1 }, Targeting = new() { EnableObscuringTerrain = true },
        };
        // Null leaves the property at its initial value instead of overwriting it.
        if (units != null) battle.PredefinedUnits = units;
        foreach (var (ability, constant, value) in _abilities)
        {
            AbilityConfiguration numbers = new();
            // BrokenIce has no value, but is still added below with empty numbers, so that the
            // battle has an entry for it.
            if (value != null) numbers.Add(constant, value);
            battle.Abilities.Add(ability, numbers);
        }
        return battle;
    }

    /// <summary>Both players are human, so that one tester can play for both sides.</summary>
    internal static PlayersConfiguration CreatePlayers() => new()
    {
        TurnOrder = [_first, _second],
        Players = new()
        {
            [_first] = new() { Name = "Human1", PlayerType = PlayerType.Human, TeamId = TeamId.Team1_Default, MachineOfWarAmmo = Ammo },
            [_second] = new() { Name = "Human2", PlayerType = PlayerType.Human, TeamId = TeamId.Team2_DefaultEnemy, MachineOfWarAmmo = Ammo },
        },
    };
}
