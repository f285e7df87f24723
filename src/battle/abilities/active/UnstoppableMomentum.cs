/*
 * Runs the charge as a loop of single steps, each of which reports whether the next may follow. A
 * step enters a free tile, or attacks the unit there, pins or stuns it and tries to push it away.
 * Every action is executed at once, so the checks of the next step see its result.
 */
namespace KalnBattle;

/// <summary>Charges in a straight line through all units that it can push out of the way. The damage rises with every tile.</summary>
public sealed class UnstoppableMomentumReworkedAbility() : ALineChargeAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy | TargetingRule.AllowSteppableUnit | TargetingRule.CasterCanMove),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Usable while its count of uses is 0, so a single time.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var start = entities.Caster.GetMainTile(State);
        // Computed from the starting tile and passed to all steps, so the push direction doesn't
        // change as the caster moves.
        var startVector = DSL.VectorFromAdjacentTo(DSL.Get(start), DSL.Get(entities.Target));
        var line = GetAllTilesInLine().Select(entities);
        // The body is empty because the step in the condition does the work and ends the loop with
        // false.
        for (int i = 0; i < line.Count && ExecuteBehaviourStep(abilityState, entities, startVector, line[i], i); i++) { }
    }

    /// <returns>Whether the caster has reached the tile and can go on.</returns>
    private bool ExecuteBehaviourStep(AbilityState abilityState, AbilityEntities entities, IVectorFormula startVector, IEntity targetTile, int traversedSteps)
    {
        var caster = entities.Caster;
        // The caster may have died or been moved since the last step. Without the neighbour check
        // it could go on from a place off the line.
        if (caster.IsDead(State) || !targetTile.IsWalkable() || caster.GetMainTile(State)?.IsNeighbourOf(targetTile) != true) return false;
        if (targetTile.IsEmptyOrSteppable(State)) return Move(caster, targetTile);

        RemoveJustSummonedEffect(targetTile, entities);
        // Selected into a fixed list before the attack, so the later effect reaches the same units
        // even if the tile has changed.
        var victims = DSL.Get([.. DSL.Enemies(DSL.Caster, DSL.Units(DSL.Get(targetTile), unique: true)).Select(entities)]);
        Attack(victims, abilityState, entities, traversedSteps);
        SuppressOrStun(victims, entities);
        // When the push fails, the charge goes on just if the attack has cleared the tile and the
        // caster can move in.
        if (Push(targetTile, entities, startVector)) return true;
        return caster.IsAlive(State) && targetTile.IsEmptyOrSteppable(State) && Move(caster, targetTile);
    }

    private void RemoveJustSummonedEffect(IEntity tile, AbilityEntities entities) =>
        Execute(DSL.RemoveEffect(DSL.Units(DSL.Get(tile), unique: true, UnitSelectionType.Any), EffectType.TwyrraOstelle_JustSummonedEffect), entities);

    private void Attack(TargetsSelector target, AbilityState abilityState, AbilityEntities entities, int traversedSteps)
    {
        // The first tile counts 0 steps. With extraDmg at 4, a unit on the fourth tile (3 steps)
        // takes 12 more.
        var momentum = DSL.Multiply(Variable(Var.extraDmg, abilityState), DSL.Direct(traversedSteps));
        Execute(Strike(target, DSL.Sum(MinMaxDamage(abilityState), momentum)), entities);
    }

    /// <summary>
    /// A unit that can be displaced is pinned, one that can't is stunned, and the two durations
    /// come from different constants. This runs before the push, while the unit is still in its
    /// place.
    /// </summary>
    private void SuppressOrStun(TargetsSelector target, AbilityEntities entities) => Execute(
        DSL.If(
            DSL.CanBeDisplaced(target),
            DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, target, DSL.TurnsFromRounds(Constant(Const.effectTurns_2))),
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, target, DSL.TurnsFromRounds(Constant(Const.effectTurns)))),
        entities);

    /// <summary>Two units can't swap places on a tile that is only temporary.</summary>
    protected override bool CanChangePlaces(IEntity unit) => unit.GetMainTile(State)?.IsTemporary() == false;
}
