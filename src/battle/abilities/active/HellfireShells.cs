/*
 * Makes one strike whose number of hits depends on whether the target has the BigTarget trait.
 */
namespace KalnBattle;

/// <summary>Hits big targets more often.</summary>
public sealed class HellfireShellsAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // With 2 hits and an extraHit of 1, a big target takes 3 and others take 2.
        var extraHits = DSL.ConditionalAmount(DSL.HasTrait(DSL.Target, UnitTrait.BigTarget), Constant(Const.extraHit), DSL.Zero);
        Execute(Strike(DSL.Target, MinMaxDamage(abilityState), DSL.Sum(DSL.Direct(GetHits()), extraHits)), entities);
    }
}
