/*
 * Damages the enemies around a dying owner and spreads its death to neighbours of its kind. The
 * init ability adds the PermaDeath trait, the attack ability strikes just before the death, and
 * the chain ability answers the death of a neighbour by killing its own owner. That kill can in
 * turn set off the same two abilities. The movement bonus is independent of this.
 */
namespace KalnBattle;

public sealed class FloatingDeath_InitAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddTrait(DSL.Owner, UnitTrait.PermaDeath, isTemporary: false);
}

public sealed class FloatingDeath_AttackAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitDeath_2, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget & !DSL.TargetIsOverkilled();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Owner, DSL.AdjacentEnemies(DSL.Owner, unique: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(),
        TriggeredAbilityType.FloatingDeath);
}

/// <summary>The owner dies when an adjacent friend of its own kind dies.</summary>
public sealed class FloatingDeath_ChainAbility : BaseTriggeredAbility
{
    /// <summary>
    /// With A, B and C in a row, the death of A kills B, and B's death can then kill C, which isn't
    /// next to A. An overkill doesn't spread.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDeath) & !DSL.TargetIsOverkilled() & DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any)
        & DSL.AreEqual(DSL.VisualUnitIdFromUnit(DSL.Owner), DSL.VisualUnitIdFromUnit(DSL.Target));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Kill(DSL.Owner, DSL.Owner);
}

/// <summary>Gives the owner extra movement in the synapse range of its team.</summary>
public sealed class FloatingDeath_ExtraMovementAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn() & DSL.IsInTeamSynapseRange(DSL.Owner, DSL.Owner);

    /// <summary>
    /// The range is tested again at the team's next turn start, so the bonus lapses for an owner
    /// that has left it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.FloatingDeath_ExtraMovement, StatType.Movement, amount: 1, turns: 1);
}
