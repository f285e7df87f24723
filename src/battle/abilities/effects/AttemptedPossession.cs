namespace KalnBattle;

/// <summary>Puts the owner under the control of the bonded unit. Units that the owner spawns meanwhile are controlled as well.</summary>
public sealed class AttemptedPossession_PossessedEffect() : ABondEffect(ActiveAbilityType.AttemptedPossession)
{
    /// <summary>The effect must end before the unit is removed, so that the unit returns to its player first.</summary>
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
