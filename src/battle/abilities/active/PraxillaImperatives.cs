namespace KalnBattle;

/// <summary>Switches between the stances of protector and conqueror. It can be used once a turn, in addition to other abilities.</summary>
public sealed class PraxillaImperativesAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.AddCaster), AbilityAttackType.Others)
{
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public override bool ResetAbilityOnOwnerEndTurn() => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.If(
            DSL.HasEffect(DSL.Owner, EffectType.ProtectorImperative),
            DSL.AddEffect(EffectType.ConquerorImperative, AbilityStateReference, DSL.Owner)
            + DSL.RemoveEffect(DSL.Owner, EffectType.ProtectorImperative),
            BecomeProtector(DSL, Variable(Var.extraArmor, abilityState)) + DSL.RemoveEffect(DSL.Owner, EffectType.ConquerorImperative)),
        entities);

    internal static AbilityBehaviour BecomeProtector(DSLFactory dsl, IAmountFormula armor) =>
        dsl.AddStaticStatModifierEffectToOwner(EffectType.ProtectorImperative, StatType.FixedArmor, armor);
}

/// <summary>Puts the owner into the protector's stance at the start.</summary>
public sealed class PraxillaImperatives_SetStart : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        PraxillaImperativesAbility.BecomeProtector(DSL, DSL.ConfigVar(ActiveAbilityType.PraxillaImperatives, DSL.Owner, Var.extraArmor));
}
