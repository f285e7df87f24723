namespace KalnBattle;

public sealed class LifeblossomSacrificeAbility_Heal : SteppedOnAbility
{
    /// <summary>Whether the acting unit is healed instead of damaged.</summary>
    public static AbilityTrigger UnitIsAffected(DSLFactory dsl) => dsl.AreFriends(dsl.Actor, dsl.Owner) | dsl.HasAffinity(dsl.Actor, UnitAffinity.Green);

    protected override AbilityTrigger Condition => UnitIsAffected(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Actor, Variable(Var.hpToHeal, abilityState), new() { AllowDeadHealer = true });
}

public sealed class LifeblossomSacrificeAbility_Damage : SteppedOnAbility
{
    protected override AbilityTrigger Condition => !LifeblossomSacrificeAbility_Heal.UnitIsAffected(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, DmgDamage(abilityState), AbilityType);
}
