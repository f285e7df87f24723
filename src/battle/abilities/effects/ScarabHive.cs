namespace KalnBattle;

/// <summary>Replaces the damage profile of the owner's next normal attack.</summary>
public sealed class ScarabHive_OverrideDamageProfileEffect() : BonusEffect(ActiveAbilityType.ScarabHive)
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster;

    protected override EffectOverrideDamageProfileType? AttackProfile =>
        Config.GetUnitDamageProfile() is { } profile ? EffectOverrideDamageProfileType.Create(OwnerAttacks, profile) : null;
}
