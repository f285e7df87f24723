/*
 * Holds attacks that first bring the caster to the target and then strike. Each ability checks
 * beforehand whether the target can be reached, and picks the tile only when it is executed. The
 * two must agree on range and tiles, or a target would be accepted that the caster can't get to.
 * In the checks, None means that the target is valid, and another value names the rule that is
 * broken. The move may be skipped or may kill the caster, so several of the strikes depend on the
 * caster being alive afterwards.
 */
using KalnCore;

namespace KalnBattle;

// Attacks that take the caster to the target.

/// <summary>Runs to the target and shoots at all around it. Crits hurt the more, the more room there is.</summary>
public sealed class HeroicFusilladeAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Accepts a target that is already within one tile, or one with a tile on or around it that
    /// the caster can move to within the configured range. The flags and range match those of the
    /// reachable tiles in ExecuteBehaviour, so change them together.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (BattleQuery.GetMinDistance(casterTiles, targetTiles) < 2) return TargetingRule.None;
        var options = new MovementOptions { OverrideRange = Config.GetNumberConstant(Const.range) };
        foreach (var tile in BattleQuery.GetSurroundingTiles(targetTiles, 1, onlyWalkable: true, onlyMovable: true, includeCenter: true))
            if (MovementQuery.IsInMovementRange(caster, tile, ignoreUnitFlags: true, options))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var free = DSL.CanAddUnit(DSL.SurroundingTiles(DSL.TargetTiles, includeCenter: true));
        var reachable = free & DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Constant(Const.range), ignoreFlags: true);
        // Moves only if the owner isn't within one tile of the target yet. This runs as its own
        // step, so the room and the targets below are judged from where the owner ends up.
        Execute(
            DSL.If(
                !DSL.IsSurrounding(DSL.Owner, DSL.Target, DSL.One),
                DSL.MoveUnit(DSL.Owner, DSL.First(DSL.SortTilesByUtility(reachable, DSL.Owner, UtilityType.Tile), 1))),
            entities);

        var criticalDamage = new Stat(StatType.CriticalDamage, StatPart.Current);
        var room = DSL.Count(DSL.Unobscured(DSL.Owner, free));
        // The cache makes the amount removed after the attack equal to the amount added before it.
        // Units that die in the attack free tiles, and a second count would then take away too
        // much. With a variable of 10 and 4 free tiles in view, 40 is added and the same 40
        // removed.
        var extraCritDamage = DSL.Cache(DSL.Multiply(Variable(Var.extraCritDmg, abilityState), room));
        // The centre is included, so the target itself is among those hit.
        var targets = DSL.Unobscured(DSL.Owner, DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.TargetTiles, 1, unique: true, includeCenter: true)));
        // The bonus must be on the owner before the strike and off after it, or it would last
        // beyond this attack.
        Execute(
            DSL.If(
                DSL.OwnerIsAlive(),
                DSL.ChangeStat(DSL.Owner, criticalDamage, ChangeStatMode.Add, extraCritDamage)
                + Strike(targets, MinMaxDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Projectile))
                + DSL.ChangeStat(DSL.Owner, criticalDamage, ChangeStatMode.Remove, extraCritDamage)),
            entities);
    }
}

/// <summary>Rams the target, and is hurt by it, too.</summary>
public sealed class RammingSpeedAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    private static readonly UtilityDefinition _tileDefinition = new(
        [new UtilityBucket([new WeightedUtility(UtilityType.Tile), new WeightedUtility(UtilityType.RammingSpeed_MostAdjacentEnemies)])]);

    public override bool BeginsWithCharge => true;

    /// <summary>
    /// Expects a caster tile, although the parameter can be null. The charge tiles are cut down to
    /// those whose plain distance from the caster is within range.
    /// </summary>
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        var tiles = GetTilesInCharge(caster, casterTile, Constant(Const.range));
        tiles.RemoveWhere(tile => BattleQuery.GetDistance(casterTile!, tile) > Config.GetNumberConstant(Const.range));
        return tiles;
    }

    /// <summary>
    /// Gives the best free tile next to the target that the caster can walk to, or nothing. The
    /// target check and the move both use it, so a target is accepted by the same choice that the
    /// move makes later.
    /// </summary>
    public TargetsSelector GetTileToMoveTo()
    {
        var reachable = DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Constant(Const.range)) & DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target));
        return DSL.First(DSL.SortTilesByUtility(reachable, DSL.Caster, _tileDefinition), 1);
    }

    /// <summary>
    /// The general charge rules come first, and an adjacent target needs no path. Otherwise the
    /// method picks the tile as the move would and asks for a walking path with at least one step.
    /// It reads the first caster tile, so the caster must stand on the board by then.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        var reason = GetInvalidChargeReason(caster, casterTiles, targetTiles);
        if (reason != TargetingRule.None || BattleQuery.AreEntitiesAdjacent(casterTiles, targetTiles)) return reason;
        var tile = GetTileToMoveTo().SelectTile(new(
            caster: caster, actor: caster, owner: caster, target: target, casterTile: casterTiles[0], casterTiles: casterTiles, targetTiles: targetTiles));
        return tile != null && BattleQuery.GetPathTo(caster, tile, PathfinderType.Walk) is { Count: > 0 }
            ? TargetingRule.None
            : TargetingRule.TargetIsInRange;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        // Target and owner are struck with the same damage formula, but the owner with its own hit
        // count. An owner that dies on the way strikes nobody.
        Execute(
            DSL.If(!DSL.IsAdjacent(DSL.Caster, DSL.Target), DSL.MoveUnit(DSL.Caster, GetTileToMoveTo()))
            + AddEffect(EffectType.RammingSpeed_ExtraExplode, DSL.Owner)
            + DSL.If(DSL.OwnerIsAlive(), Strike(DSL.Target, damage) + Strike(DSL.Owner, damage, DSL.Direct(GetHits2()))),
            entities);
    }
}

/// <summary>Spends health to reach far, and gets stronger by it.</summary>
public sealed class BlackRageAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget |
        TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.Others)
{
    private IAmountFormula ExtraMovement => DSL.ConfigConst(Const.extraMovement, Config);

    /// <summary>
    /// Counts the extra movement as a bonus tied to the BlackRage_ExtraMove effect, so the range
    /// can be worked out before that effect is on the caster.
    /// </summary>
    private IAmountFormula ChargeRange => DSL.UnitMovementRangeWithBonus(DSL.Caster, EffectType.BlackRage_ExtraMove, ExtraMovement);
    private TargetsSelector ReachableTiles => DSL.TilesUnitCanMoveToChargeTarget(DSL.Caster, DSL.CasterTile, DSL.Target, ChargeRange);

    public override bool BeginsWithCharge => true;
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => GetTilesInCharge(caster, casterTile, ChargeRange);

    public override bool CanBeReset() => false;
    public IAmountFormula GetHealthPercentageAfterUse(AbilityState abilityState) => DSL.ConfigVar(Var.hpPct, abilityState, Config);

    /// <summary>
    /// The target is valid if at least one tile can be reached from which to charge it. The caster
    /// tile is null when the caster stands on none.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: target, casterTile: casterTiles.Count > 0 ? casterTiles[0] : null, casterTiles: casterTiles);
        return ReachableTiles.Count(entities) > 0 ? TargetingRule.None : TargetingRule.TargetIsInRange;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var health = DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), GetHealthPercentageAfterUse(abilityState));
        // Sets the health to a share of the maximum rather than subtracting a cost. At 25 percent,
        // a maximum of 40 leaves 10.
        Execute(DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Set, health), entities);
        // The effects must be in place before the move below, which needs the extra movement.
        ExecuteAtomic(
            DSL.AddStaticStatModifierEffect(DSL.Caster, EffectType.BlackRage_ExtraMove, StatType.Movement, ExtraMovement)
            & AddEffect(EffectType.BlackRage_ExtraDamage, DSL.Caster)
            & AddEffect(EffectType.BlackRage_AutomaticUnit, DSL.Caster),
            entities, GroupType.Ability_AtomicGroup);
        // Moves first, then uses the caster's normal attack. DSL.Alive leaves no attacker if the
        // caster died on the way.
        Execute(
            DSL.MoveUnit(DSL.Caster, DSL.First(DSL.SortTilesByUtility(ReachableTiles, DSL.Caster, UtilityType.MovementSuggestion), 1))
            & DSL.UseActiveAbility(DSL.Alive(DSL.Caster), DSL.Target, DSL.UnitNormalAttackType(DSL.Caster), AbilityType),
            entities);
    }
}

/// <summary>Comes down beside the target and hits it with the caster's melee weapon, harder than usual.</summary>
public sealed class SkyStrikeAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Builds on the caster's normal attack, so a change to that attack changes this ability too.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState) => DSL.Sum(DSL.NormalAttackDamage(DSL.Caster), Variable(Var.extraDmg, abilityState));
    public new IDamageProfileSelector GetDamageProfile() => DSL.NormalMeleeAttackDamageProfile(DSL.Caster);
    public IAmountFormula GetNumHits() => DSL.MeleeWeaponHits(DSL.Caster);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidChargeReason(caster, casterTiles, targetTiles);

    /// <summary>
    /// The landing tile is the best free one next to the target. It isn't limited by the caster's
    /// movement range.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        MoveThenStrike(
            DSL.First(DSL.SortTilesByUtility(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster, UtilityType.Tile), 1),
            DSL.AttackWithAttackDamage(
                DSL.Caster, DSL.Target, GetDamage(abilityState), GetDamageProfile(), GetNumHits(), AbilityType, new() { UseDamageSpread = true })),
        entities);
}
