using KalnMeta;

namespace KalnClient;

/// <summary>Tells which of the player's heroes belong to a people or a side, wherever one is named.</summary>
internal static class OwnHeroes
{
    /// <summary>Adds the names of the player's heroes, the strongest first. Without a people or a side nothing is added.</summary>
    /// <param name="people">The faction's id; null when a side is meant.</param>
    /// <param name="side">The grand alliance's id.</param>
    public static DynamicTooltipDefinition AddOwnHeroes(this DynamicTooltipDefinition rows, IUnitProgression? units, string? people, string? side = null)
    {
        if (units == null || string.IsNullOrEmpty(people) && string.IsNullOrEmpty(side)) return rows;
        var isPeople = !string.IsNullOrEmpty(people);
        string[] heroes =
        [
            .. units.GetUnlockedUnits().Where(unit => unit.GetProperties() is { } it && (isPeople ? it.FactionId == people : it.GrandAllianceId == side))
                .OrderByDescending(static unit => unit.GetPower()).Select(static unit => KalnLocalization.Units.UnitShortName(unit.Id)),
        ];
        var term = isPeople ? "UI/OwnHeroes_People" : "UI/OwnHeroes_Side";
        return rows.AddSeparator().AddInfo(text => text.Show(heroes.Length > 0 ? term : $"{term}_None", ("HEROES", string.Join(", ", heroes))));
    }

    /// <summary>Adds the player's heroes who can do a task of a quest, if it names their people or side. Some tasks name that of the enemies.</summary>
    public static DynamicTooltipDefinition AddOwnHeroes(this DynamicTooltipDefinition rows, IUnitProgression? units, QuestTask task) =>
        task.TaskType() is QuestTaskType.DealDamageToFaction or QuestTaskType.SlayEnemiesOfFaction or QuestTaskType.SlayEnemiesOfFactionTrait || task.TaskParameters() is not { } named
            ? rows : rows.AddOwnHeroes(units, named.factionId, named.factionTrait is { } side ? $"{side}" : named.gameModeTrack);
}
