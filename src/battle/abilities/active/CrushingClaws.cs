namespace KalnBattle;

/// <summary>Holds the target, and pushes away and hurts the enemies next to both target and caster.</summary>
public sealed class CrushingClawsAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack), IStrikesBeside
{
    private TargetsSelector NextToTarget => DSL.AdjacentFriends(DSL.Target, DSL.TargetTiles, unique: true);

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();

    /// <summary>The enemies next to the target or the caster. The attack hits only some of them.</summary>
    public ITargetsSelector GetAdjacentDamageTargetsUnits() =>
        DSL.Units((DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true) - DSL.Target) + NextToTarget, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var others = DSL.UnitsWithoutTrait(DSL.AdjacentEnemies(DSL.Caster, unique: true) & (NextToTarget - DSL.Target), UnitTrait.Object);
        ExecuteAtomic(
            AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, DSL.Target, DSL.TurnsFromRounds(1))
            + Pin(DSL.Target)
            + Strike(DSL.Target, MinMaxDamage(abilityState))
            + DSL.Foreach(others, unit =>
                DSL.PushUnit(DSL.Caster, unit) + DSL.If(DSL.IsAlive(unit), Pin(unit)) + DSL.If(DSL.IsAlive(unit), SecondStrike(unit, abilityState))),
            entities, GroupType.Ability_AtomicGroup);
    }

    private AbilityBehaviour Pin(ITargetsSelector unit) => DSL.AddEffect(EffectType.Pinned, AbilityStateReference, unit);
}
