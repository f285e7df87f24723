using System.Globalization;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A made-up player. All his data follows from his ID, so he is the same in guilds, the arena and tables.</summary>
/// <param name="Strength">The strength, from -1 for the weakest to 1 for the strongest.</param>
/// <param name="Place">The place in the requested group, where the first one is the best.</param>
internal sealed record LocalNeighbour(string Id, string Name, string Avatar, double Strength, int Place)
{
    public const int Heroes = 5;
    private const int UpgradesOfRank = 6, MostSteps = 6;
    private const double LevelsApart = 4;

    /// <summary>All made-up players, divided into guilds. Each guild has as many members as it can ever take, beginning with the strongest. Players who find no room belong to none.</summary>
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

    /// <summary>Returns the greatest possible number of members, even if the guild has fewer places at present.</summary>
    public static IEnumerable<LocalNeighbour> GetGuild(LocalContext context, string guildId) => GetWorld(context).GetGuild(guildId);

    /// <summary>Draws some of all players and sorts them from the best to the weakest.</summary>
    /// <param name="name">The name on which the random choice depends.</param>
    public static List<LocalNeighbour> Draw(LocalContext context, string name, int size, Func<LocalNeighbour, bool>? among = null)
    {
        LocalNeighbour[] people = [.. GetWorld(context).ById.Values.Where(among ?? (_ => true))];
        LocalContext.GetRandom($"{context.Seed}/{name}").Shuffle(people);
        return [.. people.Take(size).OrderByDescending(who => who.Strength).Select((who, place) => who with { Place = place })];
    }

    /// <returns>Null for an unknown ID.</returns>
    public static LocalNeighbour? Find(LocalContext context, string? id) => id == null ? null : GetWorld(context).ById.GetValueOrDefault(id);

    /// <summary>Returns a level near the player's.</summary>
    /// <param name="least">The level that the guild requires, unless the player's own is lower.</param>
    public int GetLevel(LocalContext context, int least)
    {
        var own = (int)context.Save.player.GetRealPowerLevel();
        return Math.Clamp(own + (int)Math.Round(Strength * LevelsApart), Math.Max(1, Math.Min(least, own)), Math.Max(1, context.Config.player.powerLevelsConfig.Count));
    }

    /// <summary>Returns heroes with about the progress of the player's best five.</summary>
    public UnitsDto GetUnits(LocalContext context, int count = Heroes)
    {
        var config = context.Config.units;
        var own = GetBest(context.Save.units);
        // The hero on the player's avatar leads the line-up.
        var leader = context.Config.avatars?.Find(it => it.avatarId == Avatar && it.condition == PlayerProgression.CONDITION_HAS_UNIT)?.value;
        string[] heroes = [.. config.lineup.Keys.Where(id => !UnitConfigUtil.IsMachineOfWar(config, id)).OrderBy(id => id != leader).ThenBy(id => Lots.Of($"{context.Seed}/{Id}", id))];
        Dictionary<string, UnitPlayerStateDto> units = [];
        for (var i = 0; i < count && i < heroes.Length; i++) units[heroes[i]] = Grow(own.ElementAtOrDefault(i % Math.Max(1, own.Count)), config, heroes[i]);
        var lineup = units.Keys.ToList();
        return new() { units = units, lineup = new() { [UnitsDto.PVP_LINEUP_KEY] = lineup, [UnitsDto.PUBLIC_PROFILE_LINEUP_KEY] = lineup }, mowLineup = [] };
    }

    /// <summary>The total power, which lies between two power levels. Stronger players are nearer to the next one.</summary>
    public int GetTotalPower(LocalContext context, int level)
    {
        var (from, to) = (Needed(level), Needed(level + 1));
        return from + (int)((to - from) * (Strength + 1) / 2 * 0.95);

        int Needed(int level) => context.Config.player.powerLevelsConfig is { Count: > 0 } levels ? levels[Math.Clamp(level, 1, levels.Count) - 1].power : 0;
    }

    public static List<IUnitProgressData> GetBest(IUnitProgressionData units) =>
        [.. units.GetUnits().OrderByDescending(unit => unit.progressionIndex * 2 + unit.rank * UpgradesOfRank + unit.upgrades.Count).ThenBy(unit => unit.unitId, StringComparer.Ordinal).Take(Heroes)];

    /// <param name="like">One of the player's own heroes, whose progress is used as a model.</param>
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
