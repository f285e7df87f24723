namespace KalnBattle;

/// <summary>Strikes all enemies who are marked, and marks the target for the next time.</summary>
public sealed class TwinSeekerMissileSystemAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    private const int MarkedRounds = 2;

    public TargetsSelector GetAttackTargets() => DSL.EntitiesWithEffects(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()), [EffectType.Lumivex]);
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetHitsFormula() => DSL.Direct(GetHits());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A mark that is renewed lasts as long as a new one.
        var mark = AddEffect(EffectType.Lumivex, DSL.Target, DSL.TurnsFromRounds(MarkedRounds));
        ExecuteAtomic(
            StrikeWithAbility(GetAttackTargets(), GetDamageFormula(abilityState), GetHitsFormula(), GetDamageProfileOrDefault(DamageProfileType.Blast)) & mark,
            entities, GroupType.Ability_AtomicGroup);
    }
}
