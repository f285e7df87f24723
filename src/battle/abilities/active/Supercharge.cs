namespace KalnBattle;

/// <summary>Also hits two units behind the target, and lets attacks pierce the armour of the target and of two units behind it.</summary>
public sealed class SuperchargeAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamageToMainTarget(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetDamageToSecondaryTargets(AbilityState abilityState) => MinMaxDamage2(abilityState);
    public int GetHitsToMainTarget() => GetHits();
    public int GetHitsToSecondaryTargets() => GetHits2();
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    public int GetMaxSecondaryTargets() => 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The selector draws again for each use, so the units with the effect may not be the ones that are hit.
        var behind = DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true);
        var profile = GetDamageProfileOrDefault(DamageProfileType.Plasma);
        ExecuteAtomic(
            AddEffect(EffectType.Supercharge_ExtraPiercing, DSL.Target + behind, DSL.TurnsFromRounds(1))
            & Strike(DSL.Target, GetDamageToMainTarget(abilityState), profile: profile)
            & Strike(behind, GetDamageToSecondaryTargets(abilityState), DSL.Direct(GetHitsToSecondaryTargets()), profile),
            entities, GroupType.Ability_AtomicGroup);
    }
}
