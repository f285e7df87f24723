/*
 * Strikes the target and, with the same strike formula, enemies that took psychic damage this
 * turn, as one attack series.
 */
namespace KalnBattle;

/// <summary>Also hits every enemy who was hurt by psychic powers this turn.</summary>
public sealed class BrimflareMissileRackAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var strike = DSL.AbilityDamage(
            DSL.Caster, DSL.ActiveTarget, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), AbilityType);
        var enemies = DSL.Enemies(DSL.Caster, DSL.NonSteppableOrObjectUnits(DSL.AllAliveUnits()));
        // The trigger is tested for one enemy after the other, with DSL.ActiveTarget standing for
        // the enemy under test.
        var marked = DSL.FromTrigger(enemies, DSL.HasTakenDamageOfDamageProfileThisTurn(DSL.ActiveTarget, DamageProfileType.Psychic));
        Execute(DSL.SortedAttackSeries(DSL.Caster, DSL.Target, strike, marked, strike), entities);
    }
}
