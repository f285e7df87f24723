namespace KalnBattle.AI;

/// <summary>A use of an ability that the computer considers, with the prediction that fits it.</summary>
public readonly struct UtilityAttackCase
{
    /// <summary>Who acts.</summary>
    public readonly IEntity Caster;

    /// <summary>Where the caster would stand.</summary>
    public readonly UnitPosition CasterPosition;

    /// <summary>A unit or a tile.</summary>
    public readonly IEntity Target;

    public readonly DamagePredictionResult? DamagePrediction;
    public readonly HealPredictionResult? HealPrediction;
    public readonly RepairPredictionResult? RepairPrediction;

    /// <summary>What the use would add to the target.</summary>
    public readonly EffectType? EffectType;

    /// <summary>What is scored.</summary>
    public readonly AbilityOrEffect? AbilityType;

    private UtilityAttackCase(
        IEntity caster, UnitPosition casterPosition, IEntity target, DamagePredictionResult? damagePrediction, HealPredictionResult? healPrediction,
        RepairPredictionResult? repairPrediction, EffectType? effectType, AbilityOrEffect? abilityType)
    {
        Caster = caster;
        CasterPosition = casterPosition;
        Target = target;
        DamagePrediction = damagePrediction;
        HealPrediction = healPrediction;
        RepairPrediction = repairPrediction;
        EffectType = effectType;
        AbilityType = abilityType;
    }

    public IEntity? CasterTile => CasterPosition.MainTile;

    public static UtilityAttackCase Base(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityType) =>
        new(caster, casterPosition, target, null, null, null, null, abilityType);

    public static UtilityAttackCase Base(IEntity caster, IEntity? casterTile, IEntity target, AbilityOrEffect? abilityType) =>
        Base(caster, new UnitPosition(casterTile), target, abilityType);

    public static UtilityAttackCase ForDamagePrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, DamagePredictionResult? damagePrediction, AbilityOrEffect? abilityType) =>
        new(caster, casterPosition, target, damagePrediction, null, null, null, abilityType);

    public static UtilityAttackCase ForDamagePrediction(
        IEntity caster, IEntity casterTile, IEntity target, DamagePredictionResult? damagePrediction, AbilityOrEffect? abilityType) =>
        ForDamagePrediction(caster, new UnitPosition(casterTile), target, damagePrediction, abilityType);

    public static UtilityAttackCase ForHealPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, HealPredictionResult? healPrediction, AbilityOrEffect? abilityType) =>
        new(caster, casterPosition, target, null, healPrediction, null, null, abilityType);

    public static UtilityAttackCase ForRepairPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, RepairPredictionResult? repairPrediction, AbilityOrEffect? abilityType) =>
        new(caster, casterPosition, target, null, null, repairPrediction, null, abilityType);

    public static UtilityAttackCase ForEffect(IEntity caster, UnitPosition casterPosition, IEntity target, EffectType? effectType) =>
        new(caster, casterPosition, target, null, null, null, effectType, null);

    public bool IsNormalAttack() => AbilityType?.ActiveAbility is { } ability && StaticBattleRules.ActiveAbility.IsRegularAttack(ability);

    public override string ToString() => $"UtilityAttack({Caster?.ToShortString()} at {CasterTile?.ToShortString()} to {Target?.ToShortString()})";
}

/// <summary>A place to go to that the computer considers.</summary>
/// <param name="unit">Absent while a summon is still to be placed.</param>
/// <param name="closestEnemy">Where it is known.</param>
/// <param name="abilityType">The ability whose use the move prepares.</param>
/// <param name="parent">Who places the summon.</param>
public readonly struct UtilityMovementCase(
    IEntity? unit, UnitPosition movementPosition, IEntity? closestEnemy, ActiveAbilityType? abilityType, IEntity? parent)
{
    public readonly IEntity? Unit = unit;
    public readonly UnitPosition MovementPosition = movementPosition;
    public readonly IEntity? ClosestEnemy = closestEnemy;
    public readonly ActiveAbilityType? AbilityType = abilityType;
    public readonly IEntity? Parent = parent;

    // All utilities that score the case share it.
    private readonly Neighbours _neighbours = new();

    public UtilityMovementCase(IEntity? unit, IEntity? movementTile, IEntity? closestEnemy, ActiveAbilityType? abilityType, IEntity? parent)
        : this(unit, new UnitPosition(movementTile), closestEnemy, abilityType, parent) { }

    public UtilityMovementCase(UtilityAttackCase attack)
        : this(attack.Caster, attack.CasterPosition, null, attack.AbilityType?.ActiveAbility, null) { }

    /// <summary>Only what stands on the board, or comes to, is asked where it would go.</summary>
    public IEntity MovementTile => MovementPosition.MainTile!;

    /// <summary>The unit, for its own abilities: those of a summon that is still to be placed are not asked.</summary>
    public IEntity Mover => Unit!;

    public IEntity? UnitOrParent => Unit ?? Parent;
    public bool IsSpawning => Unit == null && Parent != null;

    /// <summary>The units on the tiles next to the movement tile, found once for the case. Do not change the list.</summary>
    public List<IEntity> GetAdjacentUnits(IBattleQuery query) => _neighbours.Units ??= query.GetAdjacentUnits(MovementTile);

    public bool StaysOnTile(IMatchState state) => Unit != null && Unit.GetMainTile(state) is { } tile && tile.Equals(MovementTile);
    public bool IsSummonOrSpawningSummon() => Unit != null ? Unit.HasTrait(UnitTrait.Summon) : Parent != null;

    public override string ToString() =>
        $"UtilityMovement({Unit?.ToShortString()} to {MovementTile?.ToShortString()}, ClosestEnemy:{ClosestEnemy?.ToShortString()})";

    private sealed class Neighbours
    {
        public List<IEntity>? Units;
    }
}
