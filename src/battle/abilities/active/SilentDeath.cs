namespace KalnBattle;

/// <summary>Attacks a chain of enemies, each of them once.</summary>
public sealed class SilentDeathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The enemies are chosen before the first attack, so enemies that appear during the chain are spared.
        var enemies = DSL.Get(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()).Select(entities));
        var chain = DSL.ChainAttackDamage(
            DSL.Target, struck => DSL.AdjacentUnits(DSL.Last(struck), unique: true) & enemies, Constant(Const.nrOfTargets), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.None), DSL.Direct(GetHits()), AbilityType);
        Execute(DSL.Group(chain, DSL.None(), GroupType.DamageChain), entities);
    }
}
