namespace KalnBattle;

// Wards take damage for the adjacent unit that spawned them.

public sealed class LifewardsAddEffectAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        BondToSummoner(DSL, AbilityStateReference, EffectType.Lifewards_BondEffect, DSL.Yes);

    /// <summary>Bonds the ward to the unit that spawned it. Does nothing when the ward has the effect already, or was spawned by no unit.</summary>
    internal static AbilityBehaviour BondToSummoner(DSLFactory dsl, IAbilityStateSelector abilityState, EffectType effectType, AbilityTrigger condition) =>
        dsl.If(
            !dsl.HasEffect(dsl.Owner, effectType) & condition & dsl.HasUnit(dsl.Parent(dsl.Owner), UnitSelectionType.Any),
            dsl.AddBondEffect(effectType, abilityState, dsl.Owner, dsl.Owner, dsl.Parent(dsl.Owner)));
}

/// <summary>Transfers the damage to the ward. A ward that is killed by an attack takes the rest of the attack, too.</summary>
public sealed class LifewardsAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreDamageTaken, ownerNeedsToBeAlive: false)
        & (DSL.OwnerIsAlive() | DSL.HasEffect(DSL.Owner, EffectType.Lifewards_Protecting))
        & DSL.AreEqual(DSL.Target, DSL.Parent(DSL.Owner)) & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        LifewardsAddEffectAbility.BondToSummoner(DSL, AbilityStateReference, EffectType.Lifewards_BondEffect, DSL.Yes)
        & LifewardsAddEffectAbility.BondToSummoner(DSL, AbilityStateReference, EffectType.Lifewards_Protecting, DSL.OwnerIsAlive())
        & DSL.TransferDamage(DSL.Caster, DSL.Parent(DSL.Owner), DSL.Owner, AbilityType);
}
