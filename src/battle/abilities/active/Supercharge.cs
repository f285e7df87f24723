namespace KalnBattle;

/// <summary>Also hits two units behind the target, and pierces the armour of two.</summary>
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
        // Drawn for the effect and again for the attack.
        var behind = DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true);
        var profile = GetDamageProfileOrDefault(DamageProfileType.Plasma);
        ExecuteAtomic(
            AddEffect(EffectType.Supercharge_ExtraPiercing, DSL.Target + behind, DSL.TurnsFromRounds(1))
            & Strike(DSL.Target, GetDamageToMainTarget(abilityState), profile: profile)
            & Strike(behind, GetDamageToSecondaryTargets(abilityState), DSL.Direct(GetHitsToSecondaryTargets()), profile),
            entities, GroupType.Ability_AtomicGroup);
    }
}
