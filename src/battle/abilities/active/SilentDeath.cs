namespace KalnBattle;

/// <summary>Goes on from enemy to enemy, and never back.</summary>
public sealed class SilentDeathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Who appears on the way is spared.
        var enemies = DSL.Get(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()).Select(entities));
        var chain = DSL.ChainAttackDamage(
            DSL.Target, struck => DSL.AdjacentUnits(DSL.Last(struck), unique: true) & enemies, Constant(Const.nrOfTargets), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.None), DSL.Direct(GetHits()), AbilityType);
        Execute(DSL.Group(chain, DSL.None(), GroupType.DamageChain), entities);
    }
}
