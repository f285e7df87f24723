/*
 * Builds two attacks, one for a charge and one for a sweep around the caster, and lets a single
 * cached check pick which of them runs. The charge uses the first set of damage values and the
 * sweep the second. The check, the stat changes and the strikes share one atomic group.
 */
namespace KalnBattle;

/// <summary>When the caster charges, the hit on the target is always critical. Otherwise the caster hits all adjacent enemies.</summary>
public sealed class TacticalPrecisionAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public AbilityTrigger GetIsChargingTrigger() => DSL.IsCharging(DSL.Caster, DSL.Target);

    public IAmountFormula GetChargingAttackDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetChargingAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Hurlex);
    public int GetChargingAttackHits() => GetHits();

    public TargetsSelector GetNonChargingAttackTargets() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true);
    public IAmountFormula GetNonChargingAttackDamage(AbilityState abilityState) => MinMaxDamage2(abilityState);
    public int GetNonChargingAttackHits() => GetHits2();
    public DamageProfileType GetNonChargingAttackDamageProfile() => GetDamageProfile2OrDefault(DamageProfileType.Chain);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Whether the caster charges is cached, because the attack could change the answer.
        var isCharging = DSL.Cache(GetIsChargingTrigger());
        // The bonus is added just before the strike and removed right after it. Without the
        // removal, the extra critical damage would carry over to later attacks.
        var charge = ChangeCriticalDamage(ChangeStatMode.Add, abilityState)
            & Strike(DSL.Target, GetChargingAttackDamage(abilityState), profile: GetChargingAttackDamageProfile(), options: new() { ForceCrit = true })
            & ChangeCriticalDamage(ChangeStatMode.Remove, abilityState);
        var sweep = Strike(
            GetNonChargingAttackTargets(), GetNonChargingAttackDamage(abilityState), DSL.Direct(GetNonChargingAttackHits()),
            GetNonChargingAttackDamageProfile());
        // The same cached answer goes to the Inform step and to the choice of attack, so the two
        // cannot disagree.
        ExecuteAtomic(DSL.Inform(TagKey.Is_Charging, isCharging) & DSL.If(isCharging, charge, sweep), entities, GroupType.Ability_AtomicGroup);
    }

    /// <summary>
    /// Both calls must get the same ability state, so that the amount taken away equals the amount
    /// added.
    /// </summary>
    private AbilityBehaviour ChangeCriticalDamage(ChangeStatMode mode, AbilityState abilityState) => DSL.ChangeStat(
        DSL.Owner, new(StatType.CriticalDamage, StatPart.Current), mode, Variable(Var.extraCritDmg, abilityState), isHiddenModification: true);
}
