namespace KalnBattle;

/// <summary>Strikes back at all attackers for a round, and keeps overwatch although the caster has acted.</summary>
public sealed class WarConstructAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.WarConstruct_CounterAttack, AbilityStateReference, DSL.Target, DSL.TurnsFromRounds(1))
        + DSL.AddEffect(EffectType.IgnoreUsedAbilityInOverwatch, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1)),
        entities);
}
