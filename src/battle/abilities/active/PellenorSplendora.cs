/*
 * Strikes the target and at most one other adjacent enemy, stuns both and shields the caster, all
 * in one atomic group.
 */
namespace KalnBattle;

/// <summary>Stuns two enemies, and protects the caster for some rounds.</summary>
public sealed class PellenorSplendoraAbility() : AActiveAbility(
    new(TargetingOptions.BremMeleeAttackOptions, TargetingRule.TargetIsNotAnObject), AbilityAttackType.DirectTargetAttack)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The target is taken out so that it cannot be struck twice.
        var others = DSL.NormalUnits(DSL.AdjacentEnemies(DSL.Caster, unique: true)) - DSL.Target;
        // Cached so that strike and stun hit the same enemy, even if the first damage changes the
        // ranking. Without another neighbour it is empty.
        var second = DSL.Cache(DSL.First(DSL.SortUnitsByDamageUtility(others, MinMaxDamage(abilityState)), 1), matchAbilityEntities: false);
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState))
            & Strike(second, MinMaxDamage(abilityState))
            & AddEffect(EffectType.Stunned, DSL.Target + second)
            & AddEffect(EffectType.PellenorSplendora_DmgReduction, DSL.Caster, DSL.TurnsFromRounds(Constant(Const.nrOfRounds))),
            entities, GroupType.Ability_AtomicGroup);
    }
}
