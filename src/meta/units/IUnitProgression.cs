namespace KalnMeta;

/// <summary>The heroes and machines of war of the player, and all other units that the configuration knows.</summary>
public interface IUnitProgression
{
    UnitProperties? GetPropertiesForUnit(string? unitId);
    string GetQuestUnitId(string unitId);
}
