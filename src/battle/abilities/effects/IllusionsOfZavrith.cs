namespace KalnBattle;

/// <summary>While a friend takes the damage instead.</summary>
public sealed class IllusionsOfZavrith_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(
        DSL.EntitiesWithEffects(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, [EffectType.IllusionsOfZavrith_SourceTakeDamage]));

    protected override EffectBonus? AttackDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Owner);
}

/// <summary>The death of the owner, an illusion, hurts the bonded unit.</summary>
public sealed class IllusionsOfZavrith_SourceTakeDamageEffect() : ABondEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.PreUnitDeath_2, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DirectDamage(DSL.Caster, BondedEntitySelector(effect), Variable(Var.hp), TriggeredAbilityType.IllusionsOfZavrith) + GetRemoveEffectBehaviour(effect);
}
