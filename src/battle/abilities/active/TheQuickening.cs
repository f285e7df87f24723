/*
 * Validates a target tile, then swaps the caster with the unit on it or moves the caster alone.
 * Both units leave the board before either one is placed, so neither finds its destination
 * occupied. The steps run as separate Execute calls whose order matters: reserve, move out, move
 * in, then the attacks. When the target tile is free, the stored selection of the other unit is
 * empty.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Swaps the caster with a friend, or moves it to a free tile. Each of the two units may attack at once.</summary>
public sealed class TheQuickeningAbility() : AActiveAbility(
    new(TargetingOptions.TileInRangeTargetingOptions, TargetingRule.AllowObscuredTarget | TargetingRule.CasterHas1Tiles), AbilityAttackType.Others)
{
    /// <summary>
    /// Units may attack in melee after landing, so the tiles around the target tiles are in danger
    /// too.
    /// </summary>
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => BattleQuery.GetAdjacentTiles(targetTiles);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Units on tiles are ignored so that a friend's tile stays eligible, and enemy tiles are
        // then taken out.
        var reachable = DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTile, Constant(Const.range), ignoreFlags: true, ignoreUnitsOnTiles: true)
            - DSL.TilesWithEnemies(DSL.Caster);
        if (target == null || !reachable.Select(new(caster: caster, target: target, casterTiles: casterTiles)).Contains(target))
            return TargetingRule.TargetIsInRange;
        // A swap needs equal feet counts: a caster with 2 cannot trade places with a unit that has
        // 1.
        return target.GetUnit(State) is { } unit && unit.GetFeetCount() != caster.GetFeetCount()
            ? TargetingRule.TargetMatchesDynamicRule
            : TargetingRule.None;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The tiles and the other unit are stored, because later steps must not see the changed positions.
        var casterTile = DSL.Get([.. DSL.CasterTile.Select(entities)]);
        var swapped = DSL.Get([.. DSL.Attackable(DSL.Units(DSL.Target, unique: true)).Select(entities)]);
        // The reservations keep abilities that react to the moves from putting other units there.
        Execute(DSL.Reserve(DSL.Caster, DSL.Target) & DSL.Reserve(swapped, casterTile), entities);
        Execute(GetMoveOutBehaviour(DSL.Caster) & GetMoveOutBehaviour(swapped), entities);
        // Moving out marks the caster as arrived, so the flag is cleared before the real arrival.
        Execute(DSL.RemoveFlag(DSL.Caster, UnitFlag.ArrivedAtFinalTile), entities);
        Execute(GetMoveInBehaviour(DSL.Caster, DSL.Target) & GetMoveInBehaviour(swapped, casterTile), entities);
        Execute(GetTriggerAttackBehaviour(abilityState, DSL.Caster), entities);
        // The swapped unit's arrival abilities are evaluated explicitly, after the caster's attack
        // and before its own.
        Execute(GetTriggerMovementAbilitiesBehaviour(swapped), entities);
        Execute(GetTriggerAttackBehaviour(abilityState, swapped), entities);
        Execute(DSL.InvalidateCaches(), entities);
    }

    /// <summary>
    /// The unit stays untargetable while it is off the board, until GetMoveInBehaviour removes the
    /// effect. A null position must be allowed because the destination is DSL.None().
    /// </summary>
    private AbilityBehaviour GetMoveOutBehaviour(TargetsSelector unit) =>
        DSL.RemoveEffect(unit, EffectType.Taunted_BlockMovement)
        & DSL.AddEffect(EffectType.Untargetable, AbilityStateReference, unit)
        & DSL.MoveUnit(unit, DSL.None(), new()
        {
            SetMoved = DSL.False,
            SetArrivedAtFinalTile = DSL.AreEqual(DSL.ActiveTarget, DSL.Caster),
            AllowNullTargetPosition = DSL.True,
            IgnoreUnitMovementBlockers = DSL.True,
        });

    private AbilityBehaviour GetMoveInBehaviour(TargetsSelector unit, TargetsSelector tile) =>
        DSL.MoveUnit(unit, tile, new() { SetMoved = DSL.True, IgnoreUnitMovementBlockers = DSL.True }) & DSL.RemoveEffect(unit, EffectType.Untargetable);

    /// <summary>
    /// Units of other factions do not attack. The melee and attack overrides are lifted afterwards,
    /// so that they do not outlast this attack.
    /// </summary>
    private AbilityBehaviour GetTriggerAttackBehaviour(AbilityState abilityState, TargetsSelector unit) => DSL.If(
        DSL.HasFaction(unit, UnitFaction.Crevallon),
        DSL.AddEffect(EffectType.ForcedInMelee, AbilityStateReference, unit, DSL.One)
        & DSL.AddStatOverrideEffect(
            unit, EffectType.TemporaryStatOverride, StatType.Attack, GetOverrideAttackDamageAmount(abilityState), isHidden: true)
        & DSL.PerformAIAttackFromCurrentPosition(unit, DSL.Owner)
        & DSL.RemoveEffect(unit, EffectType.TemporaryStatOverride)
        & DSL.RemoveEffect(unit, EffectType.ForcedInMelee));

    private AbilityBehaviour GetTriggerMovementAbilitiesBehaviour(TargetsSelector unit) =>
        DSL.If(unit, DSL.EvaluateAbilities(EventTriggerType.ArrivedAtFinalTile, unit, unit, unit));

    /// <summary>
    /// A percentage of the unit's initial attack, capped at maxDmg. With dmgPct 50 and maxDmg 30,
    /// an attack of 80 gives 40 and is cut to 30, while an attack of 40 gives 20.
    /// </summary>
    private IAmountFormula GetOverrideAttackDamageAmount(AbilityState abilityState) => DSL.Min(
        Variable(Var.maxDmg, abilityState),
        DSL.PercentageOf(DSL.StatAmount(DSL.ActiveTarget, StatType.Attack, StatPart.Initial), Variable(Var.dmgPct, abilityState)));
}
