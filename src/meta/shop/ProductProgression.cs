/*
 * Holds the dependencies, configuration and filters that the shop's methods share. The constructor
 * stores the services and loads the first configuration through UpdateConfig, which can be called
 * again whenever the configuration changes. Init then supplies the other progressions and has to
 * run before any method that uses them. Reset prepares the same object for another player without
 * replacing the configuration.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The shop. Products are made anew at each call, from the configuration, the merchants' stock and the offers of live events; only the stock is saved here.</summary>
public sealed partial class ProductProgression : IProductProgression
{
    private readonly IProductProgressionData _productProgressionData;
    private readonly IQuestEventHandler _questEventHandler;
    private readonly IQuestEvents _questEvents;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly IGameEventService _gameEventService;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IRandomGenerator _random;
    private readonly ITimeSource _timeSource;
    private readonly ITimeScheduler _timeScheduler;
    private readonly IKalnLogger _logger;
    private readonly ITracking _tracking;
    private readonly IOnlineFeatureDecider _onlineFeatureDecider;
    private readonly IViewsConfig _viewsConfig;
    private readonly IProductViewsConfig _productViewsConfig;
    private readonly IUserProgressionData _userProgressionData;
    private readonly MetaServices _services;
    private readonly Contract _contract;
    /// <summary>
    /// Filled in place by ParseFilters. A null value marks a known id that has no filters, which
    /// differs from an id that is absent.
    /// </summary>
    private readonly Dictionary<string, FiltersConfig?> _filters = [];

    /// <summary>
    /// This and the next three fields are assigned by UpdateConfig, which the constructor calls, so
    /// they are set before anyone can use the object.
    /// </summary>
    private ShopConfigDto _shopConfigDto = null!;
    private LootConfigDto _lootConfig = null!;
    private GlobalValuesDTO _globalValues = null!;
    private Dictionary<string, SummoningPortalConfigDto> _summoningPortalConfig = null!;
    /// <summary>
    /// Keeps its value until SetWhereToFindSource is called again, so it applies to each purchase
    /// made in between.
    /// </summary>
    private WhereToFindSource _whereToFindSource;

    // Set by Init
    private IInboxProgression _inboxProgression = null!;
    private IUnitProgression _unitProgression = null!;
    private IAdsProgression _adsProgression = null!;
    private ILootProgression _lootProgression = null!;
    private IPlayerProgression _playerProgression = null!;
    private IResourceProgression _resourceProgression = null!;
    private ICampaignProgression _campaignProgression = null!;
    private ILiveEventsProgression _liveEventsProgression = null!;
    private IHeroReleaseEventProgression _heroReleaseEventProgression = null!;
    private ILegendaryEventProgression _legendaryEventProgression = null!;
    private ISeasonalEventProgression _seasonalEventProgression = null!;

    public ProductProgression(
        IProductProgressionData productProgressionData, MetaServices services, IFeatureUnlocker featureUnlocker, IOnlineFeatureDecider onlineFeatureDecider,
        ShopConfigDto shopConfigDto, LootConfigDto lootConfig, GlobalValuesDTO globalValues,
        Dictionary<string, SummoningPortalConfigDto>? summoningPortalConfig, ViewConfigsDto? viewConfigsDto, Dictionary<string, List<FilterConfigDto>>? filters,
        IViewsConfig viewsConfig)
    {
        (_productProgressionData, _questEventHandler, _questEvents, _featureUnlocker) =
            (productProgressionData, services.Quests, services.QuestChanges, featureUnlocker);
        (_gameEventService, _userProgressionSave, _random, _timeSource) = (services.Server, services.Save, services.Random, services.Time);
        (_timeScheduler, _logger, _tracking, _onlineFeatureDecider) = (services.Scheduler, services.Logger, services.Tracking, onlineFeatureDecider);
        (_services, _viewsConfig, _userProgressionData) = (services, viewsConfig, services.State);
        // Purchases and claims use this to check their conditions. A failed condition makes Check
        // or Require return true.
        _contract = new("ProductProgression", LogTopic.Products, services.Logger);
        _productViewsConfig = viewsConfig.GetProductViewsConfig();
        productProgressionData.OnMerchantProductsSyncedFromPlayerState += OnMerchantProductsSyncedFromPlayerState;
        // Comes last because UpdateConfig uses the views configuration and the logger assigned
        // above. The fields of Init are still null during this first call, so code reached from
        // UpdateConfig must not depend on them.
        UpdateConfig(shopConfigDto, lootConfig, globalValues, summoningPortalConfig, viewConfigsDto, filters);
    }

    /// <summary>
    /// Replaces the whole configuration, not single entries. A null portal configuration becomes an
    /// empty dictionary, so readers need no null test.
    /// </summary>
    public void UpdateConfig(
        ShopConfigDto shopConfigDto, LootConfigDto lootConfig, GlobalValuesDTO globalValues, Dictionary<string, SummoningPortalConfigDto>? summoningPortalConfig,
        ViewConfigsDto? viewConfigsDto, Dictionary<string, List<FilterConfigDto>>? filters)
    {
        (_shopConfigDto, _lootConfig, _globalValues, _summoningPortalConfig) = (shopConfigDto, lootConfig, globalValues, summoningPortalConfig ?? []);
        _viewsConfig.UpdateConfig(shopConfigDto, viewConfigsDto, _logger);
        // Refills the existing dictionary, so ids that are gone from the new configuration
        // disappear.
        ParseFilters(filters, _filters);
        // Merchant states outlive a configuration, so they are brought in line with the new
        // merchants here.
        UpdateMerchantStateConfigs(shopConfigDto.merchants);
        // Emptied at each update, so what was noted under the former configuration does not carry
        // over.
        _alreadyReportedErrors.Clear();
    }

    /// <summary>
    /// Hands over the progressions separately from the constructor, so the shop can be created
    /// before they are. Call it once for each object, since each call adds another handler to the
    /// event below.
    /// </summary>
    public void Init(
        IInboxProgression inboxProgression, IUnitProgression unitProgression, IAdsProgression adsProgression, ILootProgression lootProgression,
        IPlayerProgression playerProgression, IResourceProgression resourceProgression, ICampaignProgression campaignProgression,
        ILiveEventsProgression liveEventsProgression, IHeroReleaseEventProgression heroReleaseEventProgression,
        ILegendaryEventProgression legendaryEventProgression,
        ISeasonalEventProgression seasonalEventProgression)
    {
        (_inboxProgression, _unitProgression, _adsProgression, _lootProgression) = (inboxProgression, unitProgression, adsProgression, lootProgression);
        (_playerProgression, _resourceProgression, _campaignProgression) = (playerProgression, resourceProgression, campaignProgression);
        _liveEventsProgression = liveEventsProgression;
        (_heroReleaseEventProgression, _legendaryEventProgression) = (heroReleaseEventProgression, legendaryEventProgression);
        _seasonalEventProgression = seasonalEventProgression;
        // Offers come with live events, so a newly added event or module needs its timers started.
        liveEventsProgression.OnLiveEventOrOfferModuleAdded += _ => StartOfferTimers();
    }

    /// <summary>Prepares the merchants for a new player. Their products come with the next state of the player, or are fetched.</summary>
    public void Reset()
    {
        // The state objects stay in the dictionary. Only the fetch mark and the scheduled request
        // are cleared, so products count as not yet fetched in this session.
        foreach (MerchantRuntimeState state in _merchantStates.Values)
        {
            state.didFetchMerchantProductsInCurrentSession = false;
            // The new player may not have unlocked the merchant, so no request stays scheduled.
            _timeScheduler.RemoveCallback(state.scheduledCallbackId);
        }
    }

    // Filters

    public static void ParseFilters(Dictionary<string, List<FilterConfigDto>>? filterConfigDtos, Dictionary<string, FiltersConfig?> filterConfigs)
    {
        filterConfigs.Clear();
        foreach (var (id, filters) in filterConfigDtos ?? []) filterConfigs[id] = GetFilters(filters);
    }

    /// <summary>
    /// Null and an empty list both give null, so a caller can test for filters with a single null
    /// check.
    /// </summary>
    public static FiltersConfig? GetFilters(List<FilterConfigDto>? filters) => filters is { Count: > 0 } ? new() { filters = filters.ConvertAll(GetFilter) } : null;

    /// <summary>
    /// The tags and the invert flag are passed on as they are, and only the integer ranges are
    /// converted.
    /// </summary>
    public static FilterConfig GetFilter(FilterConfigDto filter) => new() { tags = filter.tags, invert = filter.invert, ints = GetFilterIntProperties(filter.ints) };

    /// <summary>
    /// As in GetFilters, an empty list becomes null.
    /// </summary>
    public static List<FilterIntProperty>? GetFilterIntProperties(List<FilterIntPropertyDto>? properties) =>
        properties is { Count: > 0 } ? properties.ConvertAll(property => new FilterIntProperty { property = property.propertyName, min = property.min, max = property.max }) : null;

    /// <summary>
    /// Returns null in three cases: no id, a known id without filters, and an unknown id. Only the
    /// last is logged as an error, since it points to a mistake in the configuration.
    /// </summary>
    public FiltersConfig? GetFiltersConfig(string? filtersConfigId)
    {
        if (string.IsNullOrEmpty(filtersConfigId)) return null;
        if (_filters.TryGetValue(filtersConfigId, out var filters)) return filters;
        _logger.LogError(LogTopic.Products, "Invalid filterConfigId " + filtersConfigId);
        return null;
    }

    public void SetWhereToFindSource(WhereToFindSource whereToFindSource) => _whereToFindSource = whereToFindSource;
    private bool DidComeFromWhereToFind() => _whereToFindSource != WhereToFindSource.DidNotComeFromWhereToFind;

    /// <summary>
    /// Call this after the local changes that belong together, so that one save holds them all,
    /// such as the cost of an online-only purchase and its PaidChests entry.
    /// </summary>
    private void Save() => _userProgressionSave.Save(UserProgressionSaveType.All);
    private void AddBreadcrumb(string format, params object?[] args) => _logger.AddBreadcrumb(LogTopic.Products, format, args);
}
