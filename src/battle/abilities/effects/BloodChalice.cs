namespace KalnBattle;

/// <summary>The owner's attacks in melee pierce more armour and heal it.</summary>
public sealed class BloodChalice_HealOnAttackEffect() : BonusEffect(ActiveAbilityType.BloodChalice)
{
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(OwnerAttacksInMelee, Variable(Var.extraPierceRatio));
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.Attack) & OwnerAttacksInMelee;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal));
}

/// <summary>
/// Displays that the owner pierces more when it charges. The stat itself never changes, because there is no charge while effects are refreshed; the piercing comes from <see cref="EffectType.BloodChalice_HealOnAttack"/>.
/// </summary>
public sealed class BloodChalice_ExtraPiercingEffect() : StaticStatModifierEffect(ActiveAbilityType.BloodChalice)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsCharging(DSL.Owner, DSL.Target);
}
