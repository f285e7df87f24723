namespace KalnBattle.AI;

/// <summary>A possible use of an ability, with at most one prediction of its result.</summary>
public readonly struct UtilityAttackCase
{
    public readonly IEntity Caster;

    /// <summary>The caster's position when it uses the ability.</summary>
    public readonly UnitPosition CasterPosition;

    /// <summary>The target, which is a unit or a tile.</summary>
    public readonly IEntity Target;

    public readonly DamagePredictionResult? DamagePrediction;
    public readonly HealPredictionResult? HealPrediction;
    public readonly RepairPredictionResult? RepairPrediction;

    /// <summary>The effect that the use would add to the target.</summary>
    public readonly EffectType? EffectType;

    /// <summary>The ability or effect whose use is scored.</summary>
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

/// <summary>A possible position of a unit, or of a summon that is still to be placed.</summary>
/// <param name="unit">The unit that moves; null for a summon that is still to be placed.</param>
/// <param name="closestEnemy">The closest enemy, if it is known.</param>
/// <param name="abilityType">The ability that the unit is going to use after the move.</param>
/// <param name="parent">The unit that places the summon.</param>
public readonly struct UtilityMovementCase(
    IEntity? unit, UnitPosition movementPosition, IEntity? closestEnemy, ActiveAbilityType? abilityType, IEntity? parent)
{
    public readonly IEntity? Unit = unit;
    public readonly UnitPosition MovementPosition = movementPosition;
    public readonly IEntity? ClosestEnemy = closestEnemy;
    public readonly ActiveAbilityType? AbilityType = abilityType;
    public readonly IEntity? Parent = parent;

    // All utilities that score the case share this cache.
    private readonly Neighbours _neighbours = new();

    public UtilityMovementCase(IEntity? unit, IEntity? movementTile, IEntity? closestEnemy, ActiveAbilityType? abilityType, IEntity? parent)
        : this(unit, new UnitPosition(movementTile), closestEnemy, abilityType, parent) { }

    public UtilityMovementCase(UtilityAttackCase attack)
        : this(attack.Caster, attack.CasterPosition, null, attack.AbilityType?.ActiveAbility, null) { }

    /// <summary>The main tile of the position. Cases without a tile must not ask for it.</summary>
    public IEntity MovementTile => MovementPosition.MainTile!;

    /// <summary>The unit, for playbooks of its own abilities. They are never asked about a summon that is still to be placed.</summary>
    public IEntity Mover => Unit!;

    public IEntity? UnitOrParent => Unit ?? Parent;
    public bool IsSpawning => Unit == null && Parent != null;

    /// <summary>The units on the tiles next to the movement tile, found once for each case. Do not change the list.</summary>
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
