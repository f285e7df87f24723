using KalnBattle;

namespace KalnMeta;

/// <summary>The game modes in which something counts. If there is a list of allowed modes, the list of forbidden ones is ignored.</summary>
public class GameModeRestrictions
{
    public List<GameMode>? allowed;
    public List<GameMode>? disallowed;

    public bool IsGameModeAllowed(GameMode mode) => allowed?.Contains(mode) ?? disallowed?.Contains(mode) != true;
    public override string ToString() => $"allowed: [{string.Join(", ", allowed ?? [])}], disallowed: [{string.Join(", ", disallowed ?? [])}]";
}

public interface IGameModeRestrictions
{
    GameModeRestrictions? GameModeRestrictions { get; }

    bool IsGameModeAllowed(GameMode gameMode) => GameModeRestrictions?.IsGameModeAllowed(gameMode) ?? true;
}

public class TraitRestrictions
{
    public List<UnitTrait>? allowed;
    public List<UnitTrait>? disallowed;

    public List<IUnitFilter>? ToUnitFilters()
    {
        List<IUnitFilter> filters = [];
        foreach (UnitTrait trait in allowed ?? []) filters.Add(new UnitWithTraitFilter(trait));
        foreach (UnitTrait trait in disallowed ?? []) filters.Add(new UnitWithoutTraitFilter(trait));
        return filters.Count > 0 ? filters : null;
    }

    public override string ToString() => $"allowed: [{string.Join(", ", allowed ?? [])}], disallowed: [{string.Join(", ", disallowed ?? [])}]";
}

public interface IFilter
{
    bool Matches(object target);
}

/// <summary>Finds things that count in a game mode. Those without restrictions always do.</summary>
public sealed class Filter_GameMode(GameMode gameMode) : IFilter
{
    public bool Matches(object target) => target is not IGameModeRestrictions restrictions || restrictions.IsGameModeAllowed(gameMode);
}

public static class FilterUtils
{
    public static bool MatchesFilters(object target, List<IFilter> filters) => filters.TrueForAll(filter => filter.Matches(target));
}
