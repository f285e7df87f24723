namespace KalnBattle;

/// <summary>After its move, the owner distributes health and armour evenly among itself and adjacent friends with this ability.</summary>
public sealed class HarmonizeAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var group = DSL.UnitsWithTriggeredAbility(DSL.AdjacentFriends(DSL.Owner, unique: true) + DSL.Owner, AbilityType);
        return DSL.EqualizeStat(group, new(StatType.Health, StatPart.Current)) & DSL.EqualizeStat(group, new(StatType.Armor, StatPart.Current));
    }
}
