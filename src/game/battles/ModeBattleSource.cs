/*
 * Turns a seed into a battle configuration, so that counting seeds upward walks through the game
 * modes. Create takes the mode's JSON from a fixed list, deserializes it and hands it to a
 * factory. Universe answers the factory's questions about tiles, boards and units from the loaded
 * content, and one instance of it serves all calls, while the player is made anew in each.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace Kaln;

/// <summary>Battles of the special modes in turn, between any units: bosses, survival, the treasure beach, the rules of live matches and others.</summary>
public sealed class ModeBattleSource : IBattleSource
{
    private static readonly string[] _modes =
    [
        """{"type":"CampaignEvent"}""", """{"type":"GuildBoss","Battles":[{"BossUnitId":"ferrantBossHestovar:5","BoardId":"GB_Hestovar_01","ExtraUnit":"","ExtraUnit2":"ferrantNpc1Vanguard"}]}""",
        """{"type":"GuildWars"}""", """{"type":"MachinesOfWarEvent"}""", """{"type":"Survival"}""", """{"type":"TreasureBeach"}""",
        """{"type":"SyncPVP","rules":"Territories","BoardSource":{"Boards":[{"BoardId":"SyncPvp_Desert_01"}]}}""", """{"type":"SyncPVP","rules":"Draft","BoardSource":{"Boards":[{"BoardId":"SyncPvp_Arctic_01"}]}}""",
        """{"type":"PvP"}""",
    ];

    private readonly Universe _universe = new(new ContentBattleSource().Content);

    /// <summary>
    /// The remainder chooses the mode and the quotient plus one is the second argument of Build.
    /// With nine modes, seed 20 gives index 2, the guild wars, and 3. Seeds should not be negative,
    /// since a negative remainder lies outside the array.
    /// </summary>
    public BattleConfiguration Create(int seed)
    {
        // Each thread needs its own player, because progressions serve only one.
        var player = new LocalPlayer(_universe.Content, folder: null).Progression;
        AutomaticTestingBattleConfigFactory factory = new(
            player.UnitProgression, _universe.Content.Config, _universe, _universe, _universe, new KalnBattle.IntBasedMersenneTwister(seed), new NullLogger(), player.campaignProgressions,
            player.TreasureBeachProgression, null);
        var mode = _modes[seed % _modes.Length];
        return factory.Build(new() { gameMode = JsonConvert.DeserializeObject<IAutomaticGameModeDto>(mode) }, seed / _modes.Length + 1) ?? throw new InvalidDataException($"there is no battle of {mode}");
    }

    /// <summary>
    /// Calls every unit releasable and known, so these two answers exclude none. An unknown board
    /// gives null.
    /// </summary>
    private sealed class Universe(GameContent content) : ITileConfigurationSource, IBoardConfigurationSource, IReleasableUnitsSource
    {
        public GameContent Content => content;
        public List<TileConfiguration> GetTileConfigurations() => content.Tiles;
        public BoardConfiguration? GetBoard(string boardId) => content.Boards.Find(board => board.Id == boardId);
        public bool IsUnitReleasable(string unitId) => true;
        public bool IsUnitInUniverse(string unitId) => true;
    }
}
