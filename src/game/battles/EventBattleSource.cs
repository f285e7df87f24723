/*
 * Builds a fixed list of event battles in the constructor, from which Create picks one by seed. A
 * made-up local player first wins the given number of campaign battles. Then the methods for the
 * kinds of events walk through that player's progression or the game content, and most of them
 * wrap each battle in a game mode source. Add turns such a source into a battle whose human side
 * the computer plays, while guild bosses go through a builder of their own. Afterwards the list is
 * only read.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>
/// Battles of events: hero events, event campaigns, machines of war, waves, the treasure beach and guild bosses. The heroes are the best of a player who has won a certain number of campaign battles.
/// </summary>
public sealed class EventBattleSource : IBattleSource
{
    /// <summary>
    /// Side is the largest number of heroes that the player brings; Ammunition matters only for
    /// guild bosses.
    /// </summary>
    private const int Side = 5, Ammunition = 5;

    private readonly LocalPlayer _player;
    private readonly GameModeServices _services;
    private readonly List<Entry> _battles = [];

    /// <param name="Own">The power of the player's side.</param>
    /// <param name="Wanted">The damage to reach, in battles that are not about victory.</param>
    public sealed record Entry(string Name, BattleConfiguration Battle, int Own, int Wanted)
    {
        /// <summary>The ids of all enemies, also of those who come later.</summary>
        public List<string> Enemies { get; } =
            [.. Battle.PredefinedUnits.Skip(1).SelectMany(side => side.Units).Select(unit => unit.UnitId),
                .. (Battle.UnitSpawningOverTime?.Tiers ?? []).SelectMany(tier => tier.Value.Values).SelectMany(wave => wave.ToSpawn).Select(unit => unit.UnitId)];
        /// <summary>
        /// An id counts as often as it occurs, and one that is missing from the battle's units adds
        /// 0: two enemies of 100 and an unlisted one give 200.
        /// </summary>
        public int EnemyPower => Enemies.Sum(id => Battle.Units.Find(unit => unit.Id == id)?.Power ?? 0);
    }

    /// <param name="won">How many campaign battles the player has won.</param>
    /// <param name="only">The beginnings of names of events; empty for all.</param>
    public EventBattleSource(int won, IReadOnlyList<string> only)
    {
        GameContent content = new ContentBattleSource().Content;
        LocalPlayer player = null!;
        // A lambda cannot assign a readonly field, so the player passes through a local variable.
        // _player must be set before the steps below, because the Player property reads it.
        Seeds.Repeat(0, () => player = new(content, folder: null));
        _player = player;
        Seeds.Repeat(1, () => MadeUpPlayer.WinBattles(_player, won));
        KalnUniverse universe = new() { Boards = content.Boards, Tiles = content.Tiles.ConvertAll(tile => new KalnVisualTileConfiguration { Configuration = tile }) };
        _services = new(Player, content.Config, universe, Answers.Create<IViewCommandExecutor>((_, _) => null), null!, new NullLogger());
        // The asked text must be a beginning of the name: "b" asks for both beach and boss, but
        // "waves 2" does not ask for waves.
        bool IsAsked(string name) => only.Count == 0 || only.Any(name.StartsWith);
        Seeds.Repeat(2, () =>
        {
            foreach (var name in content.Server.liveEvents.Keys.Where(IsAsked))
            {
                if (name.StartsWith("linearHero")) AddRoad(name);
                else if (name.StartsWith("legendary")) AddLegend(name);
                else if (name == "campaignEvent") AddCampaigns(name);
                else if (name == "machines") AddMachines(name);
            }
            if (IsAsked("waves")) AddWaves(content);
            if (IsAsked("beach")) AddBeach(content);
            if (IsAsked("boss")) AddBosses(content);
        });
        // Stopping on an empty list also keeps Of from dividing by zero.
        if (_battles.Count == 0) throw new CommandException("there are no such events");
    }

    public int Count => _battles.Count;
    /// <summary>
    /// Taking the remainder before Abs gives a valid index for negative seeds too, and int.MinValue
    /// cannot overflow: with 5 battles, the seeds 7 and -7 both lead to index 2. The stored entry
    /// itself is returned, not a copy.
    /// </summary>
    public Entry Of(int seed) => _battles[Math.Abs(seed % _battles.Count)];
    public BattleConfiguration Create(int seed) => Of(seed).Battle;

    private UserProgression Player => _player.Progression;

    private void AddRoad(string name)
    {
        MadeUpPlayer.BeginLiveEvent(_player, name);
        Player.LinearHeroEventProgression.StartCurrentLiveEventIfNecessary();
        foreach (var encounter in Player.LinearHeroEventProgression.GetTiers().SelectMany(tier => tier.GetEncounters()))
            Add($"{name} {encounter.GetTierRarity()} {encounter.GetBattleIndex() + 1}", new LinearHeroEventGameModeSource(_services, encounter));
    }

    private void AddLegend(string name)
    {
        MadeUpPlayer.BeginLiveEvent(_player, name);
        Player.LegendaryEventProgression.StartCurrentLiveEventIfNecessary();
        // Lanes count from 1, and the first one without encounters ends the loop.
        for (var lane = 1; Player.LegendaryEventProgression.GetEncountersForLane(lane) is { Count: > 0 } encounters; lane++)
            foreach (var encounter in encounters) Add($"{name} {lane}.{encounter.BattleNr}", new LegendaryEventGameModeSource(_services, encounter));
    }

    private void AddCampaigns(string name)
    {
        MadeUpPlayer.BeginLiveEvent(_player, name);
        var events = Player.CampaignEventProgression;
        foreach (var campaign in events.GetSelectableCampaigns())
            foreach (var mode in Enum.GetValues<CampaignEventDifficultyMode>())
                foreach (var battle in events.GetBattles(mode, campaign).Values)
                {
                    var config = battle.Config;
                    CampaignEventSourceData data = new(
                        campaign, battle, events.GetCappedUnitsAllowedInBattle(config, campaign), events.GetBorrowableUnits(config, campaign), events.GetEnemies(config), events.GetBoss(config),
                        events.GetBattleRestrictions(config.Location, campaign)!, () => null, () => null, () => null, events.GetPointsConfig(battle), () => true, () => true, () => false, () => true, null, "");
                    // The difficulty mode is not part of the name, so battles that differ only in
                    // it share a name.
                    Add($"{name} {campaign} {config.Location}", new CampaignEventGameModeSource(_services, data));
                }
    }

    /// <summary>Each battle gets unwounded heroes.</summary>
    private void AddMachines(string name)
    {
        MadeUpPlayer.BeginLiveEvent(_player, name);
        var machines = Player.MachinesOfWarEventProgression;
        foreach (var machine in machines.GetSelectableUnits().Select(it => it.unitId!).ToList())
        {
            machines.SelectUnit(machine, null);
            _player.Services.Settle();
            foreach (var tier in machines.GetTiers().ConvertAll(it => it.tier))
            {
                machines.StartRun(tier, null);
                _player.Services.Settle();
                // Nodes without a battle are left out, so the lookup of the config below may rely
                // on finding one.
                foreach (var node in machines.GetAllMapNodes(tier).Where(it => machines.GetBattleConfig(tier, it.NodeIndex) != null).Select(it => it.NodeIndex))
                {
                    var (config, enemies) = (machines.GetBattleConfig(tier, node)!, machines.GetEnemyUnitsForBattle(tier, node));
                    Add($"{name} {machine} {tier + 1}.{config.battleId}", new MachinesOfWarEventGameModeSource(_services, new(
                        machines.GetCurrentLiveEventId()!.Value, node, tier, machines.GetAvailableUnits(tier, null), [], _ => [], enemies.Enemies, enemies.MachineOfWar!, config.boardId!, config.spawnPointsSet,
                        machines.GetTierRarity(tier), 0)));
                }
                // The run was needed only to read its nodes, as no battle is fought here. It ends
                // before the next tier or machine starts its own.
                machines.EndRun();
            }
        }
    }

    private void AddWaves(GameContent content) => ForEachTier(content.Config.battles.waves!.tracks.Count, track => content.Config.battles.waves.tracks[track].tiers.Select(tier => tier.battles.Count),
        (track, tier, battle) => Add($"waves {content.Config.battles.waves.tracks[track].allowedGrandAlliance} {tier + 1}.{battle + 1}", new WavesGameModeSource(_services, track, tier, battle)));

    private void AddBeach(GameContent content)
    {
        var tracks = content.Config.battles.treasureBeach!.tracks!;
        // The damage that leads to the next encounter becomes the entry's Wanted, which stays 0
        // for the waves and other events that pass none to Add.
        ForEachTier(tracks.Count, track => tracks[track].tiers!.Select(tier => tier.battles!.Count), (track, tier, battle) => Add(
            $"beach {tracks[track].allowedGrandAlliance} {tier + 1}.{battle + 1}", new TreasureBeachGameModeSource(_services, track, tier, battle), tracks[track].tiers![tier].battles![battle].damageToNextEncounter));
    }

    /// <summary>
    /// Calls act with indices from 0, in order of track, tier and battle. One track with tiers of 2
    /// and 1 battles gives (0,0,0), (0,0,1) and (0,1,0), which the callers name 1.1, 1.2 and 2.1.
    /// </summary>
    private static void ForEachTier(int tracks, Func<int, IEnumerable<int>> getBattles, Action<int, int, int> act)
    {
        for (var track = 0; track < tracks; track++)
            foreach (var (tier, battles) in getBattles(track).Index())
                for (var battle = 0; battle < battles; battle++) act(track, tier, battle);
    }

    private void AddBosses(GameContent content)
    {
        BattleConfigBuilder builder = new(Player.UnitProgression, new(content.Config, content.Tiles), new NullLogger(), id => content.Boards.Find(board => board.Id == id)!);
        // The builder takes the heroes and the HumanAI type directly, so nothing has to be
        // replaced afterwards as in Add. The strongest unlocked heroes fight every boss, and the
        // boss's whole health is the damage wanted.
        var heroes = Player.UnitProgression.GetUnlockedUnits().OrderByDescending(hero => hero.GetPower()).Take(Side).ToList();
        foreach (var set in content.Global.guildBoss.guildBossSeasonDataConfigsGDTO!.Values.SelectMany(season => season.tiers!).SelectMany(tier => tier.sets!))
            foreach (var encounter in set.encounters!)
            {
                var health = LocalGuildBoss.GetHealth(content.Config, encounter);
                GuildBossConfiguration boss = new(
                    encounter.boardId!, encounter.unitId!, encounter.npc1id, encounter.npc2id, Rarity.Common, health, health, encounter.maxNrOfTurns, encounter.spawnPointsSet, null, encounter.enemies, null, [],
                    "unit_set_1");
                _battles.Add(new($"boss {encounter.unitId}", builder.GetGuildBossBattleConfig(boss, Ammunition, null, heroes, null, PlayerType.HumanAI), heroes.Sum(hero => hero.GetPower()), health));
            }
    }

    private void Add(string name, IGameModeSource source, int wanted = 0)
    {
        var lineup = source.GetBattleLineup(Side) ?? [];
        var allowed = source.GetUnlockedUnits().OrderByDescending(id => source.GetUnitModel(id, false)!.GetPower()).ToList();
        // The source's own lineup goes first, without units that are not allowed, and the
        // strongest others fill the free places. A lineup of A, X, B with C, B, A, D, E, F allowed
        // gives A, B, C, D, E.
        List<string> heroes = [.. lineup.Where(allowed.Contains).Concat(allowed).Distinct().Take(Side)];
        var battle = source.LoadBattle()!;
        var (id, player) = battle.Player.Players.First(player => player.Value.PlayerType == PlayerType.Human);
        // HeadlessBattle makes random moves for Human players and chooses its random players among
        // those of type AI, so HumanAI leaves this side to the computer in both cases.
        player.PlayerType = PlayerType.HumanAI;
        battle.PredefinedUnits.RemoveAll(side => side.Id == id);
        // The heroes come first, because the losses of the first side are counted.
        battle.PredefinedUnits.Insert(0, new() { Id = id, Units = heroes.ConvertAll(hero => new PredefinedUnit(hero)) });
        // The entry comes last, because its Enemies are collected on creation and skip the first
        // side, which must be the heroes by then.
        _battles.Add(new(name, battle, heroes.Sum(hero => source.GetUnitModel(hero, false)!.GetPower()), wanted));
    }
}
