/*
 * Holds a tile for a delayed summon and ends in one of two ways. A move that targets the tile
 * removes the effect early; otherwise the start of the bonded unit's turn triggers a spawn ability
 * on the tile and removes the effect. Other events go to the base class.
 */
namespace KalnBattle;

/// <summary>A tile on which reinforcements arrive in the next turn of the bonded unit, unless a unit moves onto it before.</summary>
public sealed class CallGnawerSwarms_PendingSummonEffect() : ABondEffect(ActiveAbilityType.CallGnawerSwarms)
{
    public override int Priority => -1000;
    protected override bool RemoveOnBondedEntityDeath => false;

    /// <summary>
    /// The removal stands outside the If, so a tile that can't take a unit loses the effect too,
    /// without a spawn or another try next turn.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(
        AbilityEntities entities, IEntity effect, EventTriggerType triggerType) => triggerType switch
    {
        EventTriggerType.PreUnitMove => React(GetMoveUnitBehaviourTrigger(), GetRemoveEffectBehaviour(effect)),
        EventTriggerType.TurnStart_DelayedAttacks => React(
            GetTurnStartBehaviourTrigger(effect), DSL.If(GetSpawnTrigger(), GetSpawnBehaviour(entities.Owner, effect)) & GetRemoveEffectBehaviour(effect)),
        _ => base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType),
    };

    private AbilityTrigger GetMoveUnitBehaviourTrigger() => DSL.OwnerIsTargetTile;
    private AbilityTrigger GetTurnStartBehaviourTrigger(IEntity effect) => DSL.IsTurnOf(BondedEntitySelector(effect));
    private AbilityTrigger GetSpawnTrigger() => DSL.IsCanAddUnit(DSL.Owner);

    private AbilityBehaviour GetSpawnBehaviour(IEntity owner, IEntity effect)
    {
        var summoner = BondedEntitySelector(effect);
        return DSL.TriggerAbility(
            summoner, GetSpawnAbilityType(effect), summoner, summoner, GetSpawnTargetSelector(owner), selectionType: UnitSelectionType.Any);
    }

    private TargetsSelector GetSpawnTargetSelector(IEntity owner) => DSL.WithInstanceId(owner.Id);

    /// <summary>
    /// Tests Spawn3 first, so a summoner with both Spawn2 and Spawn3 gets Spawn3. The plain spawn
    /// is used if it has neither, or if the summoner is not found in the state.
    /// </summary>
    private TriggeredAbilityType GetSpawnAbilityType(IEntity effect)
    {
        var summoner = State.Get(BondedEntityId(effect));
        return Has(TriggeredAbilityType.CallGnawerSwarms_Spawn3) ? TriggeredAbilityType.CallGnawerSwarms_Spawn3
            : Has(TriggeredAbilityType.CallGnawerSwarms_Spawn2) ? TriggeredAbilityType.CallGnawerSwarms_Spawn2
            : TriggeredAbilityType.CallGnawerSwarms_Spawn;

        bool Has(TriggeredAbilityType type) => summoner?.GetAbilityState(type) != null;
    }
}
