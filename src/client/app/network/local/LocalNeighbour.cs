using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Somebody who plays beside the player. All about them follows from their id, so that whoever is met again is the same.</summary>
/// <param name="Place">In the group, where the first one is the best.</param>
internal sealed record LocalNeighbour(string Id, string Name, string Avatar, int Place, int Size)
{
    private const int Heroes = 5, UpgradesOfRank = 6, MostSteps = 6;
    private const char Mark = '~';

    /// <summary>From -1 for the weakest of the group to 1 for the strongest.</summary>
    public double Strength => Size < 2 ? 0 : 1 - 2.0 * Place / (Size - 1);

    /// <param name="group">Has no "~".</param>
    public static List<LocalNeighbour> GetGroup(LocalContext context, string group, int size)
    {
        var players = context.Content.Server.players.ToArray();
        if (group.Split('-', 2) is ["guild" or "guests", var guild]) players = LocalGuild.IsOfSecondHalf(context, guild) ? players[(players.Length / 2)..] : players[..(players.Length / 2)];
        LocalContext.GetRandom($"{context.Seed}/{group}").Shuffle(players);
        return [.. Enumerable.Range(0, players.Length == 0 ? 0 : size)
            .Select(i => players[i % players.Length] is var player ? new LocalNeighbour(string.Create(CultureInfo.InvariantCulture, $"{group}{Mark}{i}{Mark}{size}"), player.name, player.avatar, i, size) : null!)];
    }

    /// <returns>None for an id that is nobody's.</returns>
    public static LocalNeighbour? Find(LocalContext context, string? id) =>
        id?.Split(Mark) is [var group, var place, var size] && int.TryParse(place, out var i) && int.TryParse(size, out var count) && count is > 0 and <= 1000
            ? GetGroup(context, group, count).ElementAtOrDefault(i) : null;

    /// <summary>Heroes about as far as the player's own five best.</summary>
    public UnitsDto GetUnits(LocalContext context, int count = Heroes)
    {
        var random = LocalContext.GetRandom($"{context.Seed}/{Id}");
        var config = context.Config.units;
        var own = GetBest(context.Save.units);
        var heroes = config.lineup.Keys.Where(id => !UnitConfigUtil.IsMachineOfWar(config, id)).Order(StringComparer.Ordinal).ToArray();
        random.Shuffle(heroes);
        // Whose picture somebody wears leads the others.
        var leader = context.Config.avatars?.Find(it => it.avatarId == Avatar && it.condition == PlayerProgression.CONDITION_HAS_UNIT)?.value;
        heroes = [.. heroes.OrderBy(id => id != leader)];
        Dictionary<string, UnitPlayerStateDto> units = [];
        for (var i = 0; i < count && i < heroes.Length; i++) units[heroes[i]] = Grow(own.ElementAtOrDefault(i % Math.Max(1, own.Count)), config, heroes[i]);
        var lineup = units.Keys.ToList();
        return new() { units = units, lineup = new() { [UnitsDto.PVP_LINEUP_KEY] = lineup, [UnitsDto.PUBLIC_PROFILE_LINEUP_KEY] = lineup }, mowLineup = [] };
    }

    /// <summary>On the way to the next power level; the stronger, the further.</summary>
    public int GetTotalPower(LocalContext context, int level)
    {
        var (from, to) = (Needed(level), Needed(level + 1));
        return from + (int)((to - from) * (Strength + 1) / 2 * 0.95);

        int Needed(int level) => context.Config.player.powerLevelsConfig is { Count: > 0 } levels ? levels[Math.Clamp(level, 1, levels.Count) - 1].power : 0;
    }

    public static List<IUnitProgressData> GetBest(IUnitProgressionData units) =>
        [.. units.GetUnits().OrderByDescending(unit => unit.progressionIndex * 2 + unit.rank * UpgradesOfRank + unit.upgrades.Count).ThenBy(unit => unit.unitId, StringComparer.Ordinal).Take(Heroes)];

    /// <param name="like">One of the player's.</param>
    private UnitPlayerStateDto Grow(IUnitProgressData? like, UnitsConfigDto config, string id)
    {
        var steps = (int)Math.Round(Strength * MostSteps);
        var index = Math.Clamp((like?.progressionIndex ?? 0) + steps / 4, config.lineup[id].stats.ProgressionIndex, config.heroProgressionSteps.Count - 1);
        var step = config.heroProgressionSteps[index];
        var level = Math.Clamp((like is { xpLevel.IsLocked: false } ? (int)like.xpLevel : 1) + steps / 2, 1, (int)step.maxXpLevel);
        var upgrades = Math.Clamp((like?.rank ?? 0) * UpgradesOfRank + (like?.upgrades.Count ?? 0) + steps, 0, step.maxRank * UpgradesOfRank);
        return new()
        {
            rank = upgrades / UpgradesOfRank, upgrades = [.. Enumerable.Range(0, upgrades % UpgradesOfRank)], progressionIndex = index, xpLevel = level,
            xp = level < 2 ? 0 : config.xpLevels[Math.Min(level - 2, config.xpLevels.Count - 1)], primaryAbility = Ability(like?.primaryAbility), secondaryAbility = Ability(like?.secondaryAbility), items = [],
        };

        int Ability(Level? own) => Math.Clamp((own is { IsLocked: false } known ? (int)known : 1) + steps / 3, 1, level);
    }
}
