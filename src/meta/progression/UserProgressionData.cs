using System.Reflection;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>All saved data of the player. The client changes it as soon as the player acts; a state of the server replaces it section by section.</summary>
public interface IUserProgressionData
{
    /// <summary>Raised when a whole state of the server has been taken over.</summary>
    event Action? OnSyncedPlayerState;
    long GetLastUserChannelEventId();

    /// <summary>Whether the server has sent a state since the start. Until then this state may be outdated.</summary>
    bool DidGetPlayerStateOnce();

    /// <summary>Resets the data for a new player. The stamina is reset separately.</summary>
    void Reset();
}

/// <summary>A part of the player's saved state. It only needs a field in <see cref="UserProgressionData"/>.</summary>
public interface ISavedRecord
{
    /// <summary>Resets the part for a new player.</summary>
    void Reset();
}

/// <summary>A part that older states may lack. It takes its values from the configuration, or from other parts.</summary>
public interface IMigratable
{
    /// <summary>Fills the missing values. Existing ones stay as they are.</summary>
    void Migrate(UserProgressionData player, GameConfigDto gameConfig);
}

/// <remarks>The fields stand in the order of the file. Newer parts declare their fields beside their own code, where the order does not matter.</remarks>
public partial class UserProgressionData : IUserProgressionData
{
    // The first two fields are not used; they are only kept for people who read the file.
    public int version;
    public bool appStarted;
    /// <summary>Whether the server has given the account the resources of the start.</summary>
    public bool claimedStartState;
    public long lastUserChannelEventId;
    /// <summary>The terms of the game's publisher.</summary>
    public TermsOfServiceProgressionData qmTerms = new();
    public TermsOfServiceProgressionData terms = new();
    public CampaignsProgressionData campaigns = new();
    public StaminaProgressionData energy = new();
    public UnitProgressionData units = new();
    public UpgradeProgressionData upgrades = new();
    public ResourcesProgressionData resources = new();
    public ItemProgressionData items = new();
    public PlayerProgressionData player = new();
    public LootProgressionData loot = new();
    public UserFunnelData userFunnel = new();
    public DebugProgressionData debug = new();
    public ConsumableProgressionData consumables = new();
    public UnlockProgressionData unlocks = new();
    public PvpProgressionData pvp = new();
    public SyncPvpProgressionData syncPvp = new();
    public QuestProgressionData quests = new();
    public GuildProgressionData guilds = new();
    public GuildBossProgressionData guildBoss = new();
    public InboxProgressionData inbox = new();
    public ProductProgressionData products = new();
    public WavesProgressionData waves = new();
    public TreasureBeachProgressionData treasureBeach = new();
    public LiveEventsProgressionData liveEvents = new();
    public AdsProgressionData ads = new();
    public LeaderboardsProgressionData leaderboards = new();
    public ReferralProgressionData referral = new();
    public StaminaShopProgressionData staminaShop = new();
    public AchievementProgressionData achievements = new();
    public NewsfeedProgressionData newsfeed = new();
    public ExperimentProgressionData experiment = new();
    public SuspensionProgressionData suspension = new();
    public RefreshStateProgressionData refreshState = new();
    public GuildWarProgressionData guildWar = new();
    public LoyaltyProgressionData loyalty = new();
    public GameConfigProgressionData gameConfigData = new();

    [JsonIgnore] public bool didGetPlayerStateOnce;

    private const string TransferCode = "transferCode";
    private ISecureStore? _secrets;

    /// <summary>The code that moves the account to another device. It is kept with the secrets and never written here.</summary>
    [JsonIgnore] public string? transferCode
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            LogSecrets.Add(value);
            _secrets?.Set(TransferCode, value);
        }
    }

    private static readonly FieldInfo[] _parts = typeof(UserProgressionData).GetFields(BindingFlags.Instance | BindingFlags.Public);

    /// <summary>Returns all parts of a type.</summary>
    public IEnumerable<T> Parts<T>() => _parts.Select(part => part.GetValue(this)).OfType<T>();

    public event Action? OnSyncedPlayerState;

    public long GetLastUserChannelEventId() => lastUserChannelEventId;

    public bool DidGetPlayerStateOnce() => didGetPlayerStateOnce;

    public void KeepSecretsIn(ISecureStore secrets)
    {
        transferCode = secrets.Get(TransferCode);
        _secrets = secrets;
    }

    public void Reset()
    {
        (version, claimedStartState, lastUserChannelEventId, transferCode) = (0, false, 0, null);
        foreach (ISavedRecord record in Parts<ISavedRecord>()) record.Reset();
    }

    public void SyncFromPlayerState(bool claimedStartState, long lastUserChannelEventId) =>
        (this.claimedStartState, this.lastUserChannelEventId, didGetPlayerStateOnce) = (claimedStartState, lastUserChannelEventId, true);

    public void PostSyncFromPlayerState() => OnSyncedPlayerState?.Invoke();

    /// <summary>Drops the data that the server sends again and a new configuration may not know.</summary>
    public void ClearDynamicData()
    {
        inbox.Reset();
        liveEvents.Reset(resetUnsyncedValues: false);
    }
}
