/*
 * Builds configs for matches between two players from boards and units that the caller has chosen.
 * Each of the two methods checks that both sides have units, wraps each side with its player type
 * and machine of war, and returns a new sandbox config. SYNC_PVP_BOARDS has keys for two rule sets
 * only, so a caller with another one must look up the shared list itself; the plain indexer would
 * throw.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Matches between two players for developers that need no server.</summary>
public static class MockedSyncPvPConfigurations
{
    /// <summary>
    /// Given to both sides alike in Territories matches; the Infested config sets no ammo.
    /// </summary>
    private const int Ammo = 5;

    /// <summary>The boards for matches outside an event. Rules without a list of their own take that of <see cref="SyncPvpRuleSet.Boosts_Infested"/>.</summary>
    public static readonly IReadOnlyDictionary<SyncPvpRuleSet, List<string>> SYNC_PVP_BOARDS = new Dictionary<SyncPvpRuleSet, List<string>>
    {
        [SyncPvpRuleSet.Boosts_Infested] = Boards(
            "Temperate_01 Temperate_02 Temperate_03 Temperate_04 Temperate_05 Temperate_07 Desert_01 Desert_02 Desert_03 Desert_04 Desert_05 Desert_06 "
            + "Arctic_01 Arctic_02 Arctic_03 Arctic_04 Arctic_05 Arctic_06 Voyamere_01 Voyamere_02"),
        [SyncPvpRuleSet.Territories] = Boards("Desert_01 Temperate_01 Temperate_02 Temperate_03 Desert_02 Desert_03 Desert_04 Desert_05 Temperate_04 Temperate_05"),
    };

    /// <returns>Null when a player has no units. The same goes for the methods below.</returns>
    public static ISandboxBattleConfig? GetSandboxTerritoriesConfig(
        string boardId, int spawnPointSet, PlayerType player1Type, List<IUnitModel> player1Units, IUnitModel? player1Machine, PlayerType player2Type, List<IUnitModel> player2Units,
        IUnitModel? player2Machine, bool deactivateAbilitiesOnAI)
    {
        // An empty side ends the call before anything is built, so callers must check for null. A
        // missing machine of war is allowed.
        if (player1Units.Count == 0 || player2Units.Count == 0) return null;
        return new SandboxTerritoriesBattleConfig(
            boardId, spawnPointSet, new() { PlayerType = player1Type, Units = player1Units, MachineOfWarUnit = player1Machine, Ammo = Ammo },
            new() { PlayerType = player2Type, Units = player2Units, MachineOfWarUnit = player2Machine, Ammo = Ammo }) { DeactivateActiveAbilitiesOnAI = deactivateAbilitiesOnAI };
    }

    public static ISandboxBattleConfig? GetSandboxInfestedBattleConfig(
        IUnitProgression unitProgression, string boardId, int spawnPointSet, PlayerType player1Type, List<IUnitModel> player1Units, IUnitModel? player1Machine, PlayerType player2Type,
        List<IUnitModel> player2Units, IUnitModel? player2Machine, bool deactivateAbilitiesOnAI)
    {
        if (player1Units.Count == 0 || player2Units.Count == 0) return null;
        // Two rounds, each with two level 1 units for either army.
        BattleSetConfigDto waves = new() { waves = [CreateWave(1), CreateWave(2)] };
        return new SandboxInfestedBattleConfig(
            boardId, spawnPointSet, new() { PlayerType = player1Type, Units = player1Units, MachineOfWarUnit = player1Machine },
            new() { PlayerType = player2Type, Units = player2Units, MachineOfWarUnit = player2Machine }, unitProgression.GetAllNpcsAtMaxLevel(), waves)
        { DeactivateActiveAbilitiesOnAI = deactivateAbilitiesOnAI };

        // Makes new lists for each round, so the rounds share no army.
        static BattleSetWaveConfigDto CreateWave(int round) =>
            new() { round = round, army = ["vharrNpc1Vrikkel:1", "vharrNpc1Vrikkel:1"], army2 = ["vharrNpc2GnawerSwarm:1", "vharrNpc2GnawerSwarm:1"] };
    }

    /// <summary>
    /// Turns Temperate_01 into SyncPvp_Temperate_01. Names must be parted by exactly one space: a
    /// double space would yield a bare prefix, and a text that continues on a second line needs the
    /// space at the end of the first, or two names would merge.
    /// </summary>
    private static List<string> Boards(string names) => [.. names.Split(' ').Select(name => "SyncPvp_" + name)];
}
