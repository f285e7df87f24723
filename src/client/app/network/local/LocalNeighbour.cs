using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Somebody who plays beside the player. All about them follows from their id, so that whoever is met again is the same, in guild, arena and tables.</summary>
/// <param name="Strength">From -1 for the weakest to 1 for the strongest.</param>
/// <param name="Place">In the group that was asked for, where the first one is the best.</param>
internal sealed record LocalNeighbour(string Id, string Name, string Avatar, double Strength, int Place)
{
    public const int Heroes = 5;
    private const int UpgradesOfRank = 6, MostSteps = 6;
    private const double LevelsApart = 4;

    /// <summary>Each guild has as many as it can take at the most, the strongest first. Those for whom it has no room are in none.</summary>
    private sealed class World
    {
        private const string Homeless = "";
        private readonly ILookup<string, LocalNeighbour> _byGuild;
        public IReadOnlyDictionary<string, LocalNeighbour> ById { get; }

        public World(LocalContext context)
        {
            var (players, guilds) = (context.Content.Server.players.ToArray(), context.Content.Server.guilds);
            LocalContext.GetRandom($"{context.Seed}/players").Shuffle(players);
            var count = players.Length == 0 ? 0 : Math.Max(players.Length, guilds.Count * LocalGuild.MostMembers);
            _byGuild = Enumerable.Range(0, count).Select(i => (Guild: guilds.ElementAtOrDefault(i / LocalGuild.MostMembers)?.id ?? Homeless, i)).ToLookup(it => it.Guild, it =>
            {
                var (player, place) = (players[it.i % players.Length], it.i % LocalGuild.MostMembers);
                var id = it.Guild == Homeless ? string.Create(CultureInfo.InvariantCulture, $"free~{it.i}") : string.Create(CultureInfo.InvariantCulture, $"guild-{it.Guild}~{place}~{LocalGuild.MostMembers}");
                return new LocalNeighbour(id, player.name, player.avatar, 1 - 2.0 * place / (LocalGuild.MostMembers - 1), place);
            });
            ById = _byGuild.SelectMany(guild => guild).ToDictionary(who => who.Id);
        }

        public IEnumerable<LocalNeighbour> GetGuild(string id) => _byGuild[id];
    }

    private static World GetWorld(LocalContext context) => context.Together(() => new World(context));

    /// <summary>As many as there can be, also of a guild that has less room.</summary>
    public static IEnumerable<LocalNeighbour> GetGuild(LocalContext context, string guildId) => GetWorld(context).GetGuild(guildId);

    /// <summary>Some of all, the best first.</summary>
    /// <param name="name">The same name draws the same.</param>
    public static List<LocalNeighbour> Draw(LocalContext context, string name, int size, Func<LocalNeighbour, bool>? among = null)
    {
        LocalNeighbour[] people = [.. GetWorld(context).ById.Values.Where(among ?? (_ => true))];
        LocalContext.GetRandom($"{context.Seed}/{name}").Shuffle(people);
        return [.. people.Take(size).OrderByDescending(who => who.Strength).Select((who, place) => who with { Place = place })];
    }

    /// <returns>None for an id that is nobody's.</returns>
    public static LocalNeighbour? Find(LocalContext context, string? id) => id == null ? null : GetWorld(context).ById.GetValueOrDefault(id);

    /// <summary>About that of the player.</summary>
    /// <param name="least">What the guild asks for, unless the player is below it.</param>
    public int GetLevel(LocalContext context, int least)
    {
        var own = (int)context.Save.player.GetRealPowerLevel();
        return Math.Clamp(own + (int)Math.Round(Strength * LevelsApart), Math.Max(1, Math.Min(least, own)), Math.Max(1, context.Config.player.powerLevelsConfig.Count));
    }

    /// <summary>Heroes about as far as the player's own five best.</summary>
    public UnitsDto GetUnits(LocalContext context, int count = Heroes)
    {
        var config = context.Config.units;
        var own = GetBest(context.Save.units);
        // Whose picture somebody wears leads the others.
        var leader = context.Config.avatars?.Find(it => it.avatarId == Avatar && it.condition == PlayerProgression.CONDITION_HAS_UNIT)?.value;
        string[] heroes = [.. config.lineup.Keys.Where(id => !UnitConfigUtil.IsMachineOfWar(config, id)).OrderBy(id => id != leader).ThenBy(id => Lots.Of($"{context.Seed}/{Id}", id))];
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
