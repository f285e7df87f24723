namespace KalnBattle;

/// <summary>The owner takes less damage while it has illusions, which take damage for it.</summary>
public sealed class IllusionsOfZavrith_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(
        DSL.EntitiesWithEffects(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, [EffectType.IllusionsOfZavrith_SourceTakeDamage]));

    protected override EffectBonus? AttackDamage => PercentLess(Variable(Var.dmgReductionPct), OwnerIsAttacked, by: DSL.Owner);
}

/// <summary>On an illusion: its death damages the bonded unit.</summary>
public sealed class IllusionsOfZavrith_SourceTakeDamageEffect() : ABondEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.PreUnitDeath_2, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DirectDamage(DSL.Caster, BondedEntitySelector(effect), Variable(Var.hp), TriggeredAbilityType.IllusionsOfZavrith) + GetRemoveEffectBehaviour(effect);
}
