using KalnBattle;

namespace KalnMeta;

/// <summary>A match as both devices set it up.</summary>
public class SyncPvpConfiguration
{
    public class SyncPvpPlayer
    {
        /// <summary>Set when the battle is configured.</summary>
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
    public required int Seed;
    public required string BoardId;
    public required string MatchId;
    public required string? Config;
    public required string? BattleHash;
    public required int SpawnPointIndex;
    /// <summary>The player who begins.</summary>
    public SyncPvpPlayer Player1;
    public SyncPvpPlayer Player2;
    public required SyncPvpMatchType MatchType;
    public required SyncPvpRuleSet RuleSet;
    /// <summary>The highest rarity that counts for heroes.</summary>
    public required UnitRarity RarityCap;
    public required bool SupportsMachinesOfWar;
    public required bool IsFactionWar;
    public required int TurnSeconds;
    /// <summary>The time that each player has in a whole match for turns that take longer.</summary>
    public required int TimeBankSeconds;

    public SyncPvpConfiguration(bool youArePlayer1, SyncPvpPlayer player1, SyncPvpPlayer player2)
    {
        (YouArePlayer1, Player1, Player2) = (youArePlayer1, player1, player2);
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
