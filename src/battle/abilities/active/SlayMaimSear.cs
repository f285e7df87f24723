/*
 * Builds a series of three pairs of target and attack, and runs it as one atomic group. Each later
 * target depends on the one before it: GetNextTarget keeps a living target and looks for a
 * replacement only when it is dead. Every strike has its own damage, profile and number of hits.
 */
namespace KalnBattle;

/// <summary>Strikes three times, with three weapons. If the target dies, the next strike goes to another enemy: the second to an adjacent one, the third to any in range.</summary>
public sealed class SlayMaimSearAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetFirstAttackDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public DamageProfileType GetFirstAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Piercing);
    public IAmountFormula GetFirstAttackHits() => Constant(Const.nrOfHits);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage2(abilityState);
        // The second target is cached, because the third strike has to check whether it is alive.
        var second = DSL.Cache(GetNextTarget(DSL.Target, DSL.AdjacentEnemies(DSL.Caster, unique: true), damage), matchAbilityEntities: false);
        var inRange = DSL.Unobscured(DSL.Caster, DSL.SurroundingEnemies(DSL.Caster, Constant(Const.range), unique: true));
        ExecuteAtomic(
            DSL.DynamicAttackSeries(
                DSL.Caster,
                DSL.Target, Attack(GetFirstAttackDamage(abilityState, isPrediction: false), GetFirstAttackDamageProfile(), GetFirstAttackHits()),
                second, Attack(damage, GetDamageProfile2OrDefault(DamageProfileType.Chain), Constant(Const.nrOfHits_2)),
                GetNextTarget(second, inRange, damage),
                Attack(MinMaxDamage3(abilityState), GetDamageProfile3OrDefault(DamageProfileType.Plasma), Constant(Const.nrOfHits_3))),
            entities, GroupType.Ability_AtomicGroup);
    }

    /// <summary>
    /// Names no target of its own: the active target is the one that the series pairs with this
    /// attack.
    /// </summary>
    private AbilityBehaviour Attack(IAmountFormula damage, DamageProfileType profile, IAmountFormula hits) => DSL.Group(
        DSL.AttackDamage(DSL.Caster, DSL.ActiveTarget, damage, DSL.Direct(profile), hits, AbilityType), DSL.ActiveTarget, GroupType.Ability_Attack);

    private TargetsSelector GetNextTarget(TargetsSelector previous, TargetsSelector candidates, IAmountFormula damage)
    {
        // Objects and steppable units are candidates only if nothing else is left. With a crate
        // and a soldier in reach, only the soldier stays; with the crate alone, the crate does.
        var worthwhile = DSL.Filter(candidates, !DSL.IsObjectOrSteppable(DSL.ActiveTarget)).Otherwise(candidates);
        var ranked = DSL.SortUnitsByDamageUtility(worthwhile, DSL.Caster, AbilityType, new UtilityDefinition(UtilityType.Damage), damage);
        // Without any candidate the result is the dead previous target, not an empty selection.
        return DSL.If(DSL.IsAlive(previous), previous, DSL.First(ranked, 1).Otherwise(previous));
    }
}
