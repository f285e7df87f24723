/*
 * Spends a fixed number of hits on the target and lets the chain carry what is left to enemies
 * near it.
 */
namespace KalnBattle;

/// <summary>Hits left over when the target dies go to its neighbours, with additional hits for every kill.</summary>
public sealed class MultiThreatEliminatorAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public const int NUM_HITS = 6;

    public IAmountFormula GetDefaultDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var inRange = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);
        // The neighbours are those of ActiveTarget, but they must also be unobscured and within
        // range of the caster.
        var others = DSL.Unobscured(DSL.Caster, inRange) & DSL.AdjacentUnits(DSL.ActiveTarget, unique: true);
        // If the target dies after 2 of the 6 hits and extraHit is 1, then 4 + 1 = 5 hits go on.
        ExecuteAtomic(
            DSL.ChainLeftOverHitsAttackDamage(
                DSL.Caster, DSL.Target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfileOrDefault(DamageProfileType.None)), DSL.Direct(NUM_HITS),
                AbilityType, others, Constant(Const.extraHit)),
            entities, GroupType.MultiThreatEliminator_Attack);
    }
}
