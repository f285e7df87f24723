namespace KalnMeta;

// Members that start as null! are set by every valid document.

/// <summary>The game's configuration: all values that are tuned without changing the program. It is never changed; a newer configuration replaces it as a whole.</summary>
public class GameConfigDto
{
    public GlobalValuesDTO globalValues = null!;
    public Dictionary<ItemConfigId, ItemConfigDto> items = null!;
    public Dictionary<string, UpgradeConfigDto> upgrades = null!;
    public BattlesConfigDto battles = null!;
    public PlayerConfigDto player = null!;
    public UnitsConfigDto units = null!;
    public LootConfigDto loot = null!;
    public Dictionary<string, List<TutorialDialogDto>> dialogues = [];
    public List<AvatarConfigDto> avatars = null!;
    public Dictionary<string, Dictionary<string, Dictionary<string, int>>> aiUtilities = null!;
    public List<string> tips = null!;
    public SchedulersConfigDto schedulers = null!;
    public GuildsConfigDto guilds = null!;
    public ConsumablesDto consumables = null!;
    public QuestsDto quests = null!;
    public Dictionary<string, SubscriptionDto> subscriptions = null!;
    public Dictionary<string, SummoningPortalConfigDto> summoningPortal = null!;
    public ItemStatCapMultipliersDto itemStatCapMultipliers = null!;
    public List<AchievementConfigDto> achievements = null!;
    public LiveEventConfigDto? liveEvents;
    public Dictionary<string, List<FilterConfigDto>> filters = null!;
    public Dictionary<string, TimedReminderDto> timedReminders = [];
    public ShopConfigDto shop = null!;
    public ViewConfigsDto views = null!;
    public DefeatTipsDto defeatTips = null!;
    public ResourceCraftingDto resourceCrafting = null!;
    public List<BoardToInclude> boardsToInclude = null!;
    public OnlineFeaturesDto? onlineFeatures;
    public LoyaltyConfigDto loyalty = null!;
}

/// <summary>The outer form of the document.</summary>
public class GameConfigWrapperDto
{
    public GameConfigDto? clientGameConfig;
}
