namespace KalnBattle;

/// <summary>Pierces armour in melee and heals itself by it.</summary>
public sealed class BloodChalice_HealOnAttackEffect() : BonusEffect(ActiveAbilityType.BloodChalice)
{
    protected override EffectBonus? Piercing => EffectBonus.ForPiercing(OwnerAttacksInMelee, Variable(Var.extraPierceRatio));
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.Attack) & OwnerAttacksInMelee;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal));
}

/// <summary>
/// Shows that the owner pierces more when it charges. The stat itself never changes, as nobody is charged while effects look at the board;
/// <see cref="EffectType.BloodChalice_HealOnAttack"/> pierces.
/// </summary>
public sealed class BloodChalice_ExtraPiercingEffect() : StaticStatModifierEffect(ActiveAbilityType.BloodChalice)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsCharging(DSL.Owner, DSL.Target);
}
