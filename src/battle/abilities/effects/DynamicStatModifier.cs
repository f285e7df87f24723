
namespace KalnBattle;

/// <summary>Changes a stat by a variable of an ability of the unit that added the effect.</summary>
public class DynamicStatModifierEffect(AbilityType abilityType, AbilityVariableType variableType, AbilityOrEffect? sourceAbility = null)
    : ADynamicStatModifierEffect(sourceAbility)
{
    public override int? GetDynamicStatModificationAmount(IEntity owner, IEntity target, IEntity effect)
    {
        if (!abilityType.IsActive() && !abilityType.IsTriggered()) return null;
        var config = abilityType.ActiveAbility is { } active ? Query.GetAbilityConfig(active) : Query.GetAbilityConfig(abilityType.TriggeredAbility!.Value);
        return GetSourceUnit(effect)?.GetAbilityState(abilityType) is { } abilityState ? config.GetVariableForLevel(variableType, abilityState) : 0;
    }
}
