namespace KalnBattle;

/// <summary>The steps by which both units and machines come into play.</summary>
internal static class ActorSetup
{
    public static void InitializeAbilitiesStatus(IEntity actor, IAbilitiesDatabase abilities)
    {
        foreach (var ability in actor.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var implementation = abilities.GetActive(ability.AbilityName);
            ability.CanStillBeUsed = implementation.CanStillBeUsed(actor, ability.AmountOfTimesUsed);
            ability.RemainingCooldownTurns = implementation.GetInitialCooldown();
            ability.IsDisabled = implementation.IsDisabled(actor);
        }
    }

    /// <summary>Whether the actor has triggered abilities; false when its only one is a placeholder that does nothing.</summary>
    public static bool ReactsToTriggers(IEntity actor)
    {
        var abilities = actor.GetComponent<TriggeredAbilityComponent>().Abilities;
        return abilities.Count > 1 || abilities.Count == 1 && !abilities.Contains(TriggeredAbilityType.None);
    }

    /// <summary>Publishes one step for each ability with its whole state, the active ones first.</summary>
    public static void PublishAbilities(IEntity actor, IStreamDispatcher events)
    {
        foreach (var ability in actor.GetComponent<ActiveAbilityComponent>().Abilities)
            events.Action(StepType.ChangeAbility, actor.Id, ability.GetFullStateUpdateTags());
        var triggered = actor.GetComponent<TriggeredAbilityComponent>();
        foreach (var ability in triggered.Abilities)
            events.Action(StepType.ChangeAbility, actor.Id, triggered.GetFullStateUpdateTags(ability.Type));
    }

    /// <summary>Adds one tag for each tile, as long as there are tags left.</summary>
    public static void AddFootTileTags(OrderedDictionary<TagKey, int> tags, List<EntityId> tileIds, int first, int count)
    {
        for (var i = first; i < Math.Min(count, tileIds.Count); i++)
            tags.Add(TagKey.Unit_Foot_Tile_Id_1 + i, tileIds[i].Int());
    }
}
