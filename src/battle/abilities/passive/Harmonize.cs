namespace KalnBattle;

/// <summary>Shares health and armour evenly with friends beside it that can do the same.</summary>
public sealed class HarmonizeAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var group = DSL.UnitsWithTriggeredAbility(DSL.AdjacentFriends(DSL.Owner, unique: true) + DSL.Owner, AbilityType);
        return DSL.EqualizeStat(group, new(StatType.Health, StatPart.Current)) & DSL.EqualizeStat(group, new(StatType.Armor, StatPart.Current));
    }
}
