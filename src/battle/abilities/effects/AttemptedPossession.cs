namespace KalnBattle;

/// <summary>The owner fights for the bonded unit, and so does whoever joins the battle through the owner.</summary>
public sealed class AttemptedPossession_PossessedEffect() : ABondEffect(ActiveAbilityType.AttemptedPossession)
{
    /// <summary>The unit is given back before it goes.</summary>
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.PreUnitRemove;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        if (State.Get(BondedEntityId(effect)) is { } possessor) OperationProcessor.ChangeUnitOwner(target, possessor);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.ResetUnitOwner(target);

    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (triggerType != EventTriggerType.UnitAdded) return base.CreateHandleTriggerAbilities(entities, effect, triggerType);
        var possessor = BondedEntitySelector(effect);
        return React(
            DSL.AreEqual(DSL.Parent(DSL.Actor), DSL.Owner),
            DSL.AddBondEffect(
                EffectType.AttemptedPossession_Possessed, DSL.Direct(GetAbilityStateReference(effect)), possessor, DSL.Actor, possessor, DSL.One));
    }
}
