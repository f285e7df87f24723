namespace KalnBattle;

// Conditions about places, distances, teams and turns.

/// <summary>Whether caster and target are in melee, from the positions that the event tells, else from where they stand.</summary>
public sealed class IsMeleePositionAbilityTrigger(IBattleQuery query) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.HasCasterPosition)
            return entities.HasTargetPosition
                ? query.AreUnitsInMelee(entities.CasterPosition, entities.TargetPosition)
                : query.AreUnitsInMelee(entities.CasterPosition.Tiles!, entities.Target);
        return entities.HasTargetPosition
            ? query.AreUnitsInMelee(entities.TargetPosition.Tiles!, entities.Caster)
            : query.AreUnitsInMelee(entities.Caster, entities.Target);
    }
}

/// <summary>Whether it is the player's turn, or that of the owner of all units selected. Without units it holds.</summary>
public sealed class IsTurnOfUnitTrigger(ITargetsSelector selector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.ActivePlayer is not { } player) return false;
        if (selector.SelectFirst(entities) is { } first && first.IsPlayer()) return first.Id == player.Id;
        foreach (var actor in selector.SelectUniqueActors(entities, UnitSelectionType.Any))
            if (actor.GetCurrentOwnerEntityId() != player.Id)
                return false;
        return true;
    }
}
