/*
 * Informs the weapon of the damage profile as a ranged attack and then strikes the target, both in
 * one atomic group.
 */
namespace KalnBattle;

public sealed class IncendiaryShellsAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public int GetNumberOfHits() => GetHits();
    /// <summary>
    /// The flag is turned round for MinMaxDamage: random true means that this is no prediction.
    /// </summary>
    public IAmountFormula GetDamageRange(AbilityState abilityState, bool random) => MinMaxDamage(abilityState, isPrediction: !random);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.InformWeapon(GetDamageProfile(), isMelee: false) & Strike(DSL.Target, GetDamageRange(abilityState, random: true)),
        entities, GroupType.IncendiarySheels_AtomicGroup);
}
