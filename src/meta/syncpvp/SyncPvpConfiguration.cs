using KalnBattle;

namespace KalnMeta;

/// <summary>A match as both devices set it up.</summary>
public class SyncPvpConfiguration
{
    public class SyncPvpPlayer
    {
        /// <summary>Known when the battle is configured.</summary>
        public PlayerId PlayerId;
        public string? Name;
        public string? Avatar;
        public string? AvatarFrameId;
        public string UserId = "";
        public PlayerType PlayerType;
        public List<IUnitModel> Units = [];
        public IUnitModel? MachineOfWarUnit;
        public int Ammo;

        public AvatarData CreateAvatarData() => AvatarData.CreateOrDefault(Avatar, AvatarFrameId);
    }

    public bool YouArePlayer1;
    public int Seed;
    public string BoardId;
    public string MatchId;
    public string? Config;
    public string? BattleHash;
    public int SpawnPointIndex;
    /// <summary>Begins.</summary>
    public SyncPvpPlayer Player1;
    public SyncPvpPlayer Player2;
    public SyncPvpMatchType MatchType;
    public SyncPvpRuleSet RuleSet;
    /// <summary>Heroes fight no better than at this rarity.</summary>
    public UnitRarity RarityCap;
    public bool SupportsMachinesOfWar;
    public bool IsFactionWar;
    public int TurnSeconds;
    /// <summary>What each player has at the start for turns that take longer.</summary>
    public int TimeBankSeconds;

    public SyncPvpConfiguration(
        bool youArePlayer1, int seed, string boardId, string matchId, string? config, string? battleHash, int spawnPointIndex, SyncPvpPlayer player1,
        SyncPvpPlayer player2, int turnSeconds, int timeBankSeconds, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity rarityCap,
        bool supportsMachinesOfWar, bool isFactionWar)
    {
        (YouArePlayer1, Seed, BoardId, MatchId, Config, BattleHash, SpawnPointIndex) = (youArePlayer1, seed, boardId, matchId, config, battleHash, spawnPointIndex);
        (Player1, Player2, TurnSeconds, TimeBankSeconds) = (player1, player2, turnSeconds, timeBankSeconds);
        (MatchType, RuleSet, RarityCap, SupportsMachinesOfWar, IsFactionWar) = (matchType, ruleSet, rarityCap, supportsMachinesOfWar, isFactionWar);
        (Me.PlayerType, Enemy.PlayerType) = (PlayerType.Human, PlayerType.Network);
    }

    public int TurnMillis => TurnSeconds * 1000;
    public int TimeBankMillis => TimeBankSeconds * 1000;
    public SyncPvpPlayer Me => YouArePlayer1 ? Player1 : Player2;
    public SyncPvpPlayer Enemy => YouArePlayer1 ? Player2 : Player1;
    public SyncPvpPlayer FirstPlayer => Player1;
    public bool DeviceOperatorIsPlayer1 => Player1.UserId == Me.UserId;
    public bool DeviceOperatorIsStarting => DeviceOperatorIsPlayer1;
}
