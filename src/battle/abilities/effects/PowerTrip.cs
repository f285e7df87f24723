namespace KalnBattle;

/// <summary>The owner's normal attacks ignore some armour.</summary>
public sealed class PowerTrip_IgnoreArmorEffect() : BonusEffect(TriggeredAbilityType.PowerTrip)
{
    protected override EffectBonus? AttackDamage => new EffectBonus { Trigger = IsNormalAttack & OwnerAttacks & !OwnerIsAttacked };
    protected override IAmountFormula IgnoredArmor => Variable(Var.armorIgnored);
}

/// <summary>Gives the owner's normal attacks an extra hit, and a further ability that follows them, while its health is full.</summary>
public sealed class PowerTrip_FullHealthEffect() : BonusEffect(TriggeredAbilityType.PowerTrip)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsDamaged(DSL.Owner);
    protected override EffectBonus? AttackHits => Plus(Constant(Const.extraHit), IsNormalAttack & OwnerAttacks, by: DSL.Owner);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster & !DSL.CasterIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.PowerTrip, actor: DSL.Owner, caster: DSL.Owner, target: DSL.Target);
}
