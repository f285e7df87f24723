using System.Collections.Concurrent;
using System.Reflection;
using KalnCore;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public KalnNavigation navigation
    {
        get
        {
            if (field != null) return field;
            ComingSoon.Listen(this);
            return field = new(this);
        }
    }
}

/// <summary>Which page a class is. All ways there find it by that: it needs no more than this and its property in <see cref="MenuSystems"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RouteAttribute(ScreenType screen) : Attribute
{
    public ScreenType Screen => screen;
}

/// <summary>A page that can be opened at something that it holds, one of the places in <c>Places.cs</c>.</summary>
public interface IOpensAt<in T>
{
    /// <summary>Comes before the page shows itself.</summary>
    void OpenAt(T place);
}

/// <summary>Leads from page to page. What the player does goes through <see cref="IViewCommandExecutor"/>.</summary>
public sealed partial class KalnNavigation(MenuSystems menus)
{
    private static readonly Lazy<Dictionary<ScreenType, PropertyInfo>> _handles = new(FindHandles);
    private static readonly ConcurrentDictionary<ScreenType, bool> _missing = new();

    private ScreenType _currentScreen = ScreenType.Home;

    public ScreenType GetCurrentScreen() => _currentScreen;

    /// <summary>Reports of crashes say by this where the player was.</summary>
    public override string ToString() => $"[KalnNavigation ({_currentScreen})]";

    public bool IsScreenVisible(ScreenType screenType) => GetIfVisible(screenType) != null;

    /// <summary>Whether there is such a page at all.</summary>
    public bool Has(ScreenType screenType) => _handles.Value.ContainsKey(screenType);

    /// <summary>All that there are.</summary>
    public IEnumerable<ScreenType> Pages => _handles.Value.Keys.Order();

    /// <summary>None while it is closed.</summary>
    public PageScreen? GetIfVisible(ScreenType screenType) => GetHandle(screenType) is { } menu && menu.IsInstantiated() && menu.Get() is { } page && !page.IsHidden() ? page : null;

    /// <returns>False when there is no such page; the player has been told then.</returns>
    public bool ShowScreenAndHideOthers(ScreenType screen) => Show(screen, _ => { });

    /// <inheritdoc cref="ShowScreenAndHideOthers(ScreenType)"/>
    /// <param name="place">Where on the page, for pages that can be opened there.</param>
    public bool ShowScreenAndHideOthers<T>(ScreenType screen, T place) => Show(screen, page => (page as IOpensAt<T>)?.OpenAt(place));

    /// <summary>A page that is made when somebody first asks for it, and stays hidden until a way leads there.</summary>
    public IMenu<T> CreateMenu<T>(Action<T>? initCallback = null) where T : PageScreen => menus.CreateMenuExternally(initCallback);

    /// <summary>The tab below which a page stands.</summary>
    public static KalnTabType TabOf(Type page) => ScreenOf(page) switch
    {
        { } screen when IsOfShop(screen) => KalnTabType.Shop,
        ScreenType.HeroCollection or ScreenType.HeroDetails or ScreenType.Inventory or ScreenType.ElderShop => KalnTabType.HeroCollection,
        ScreenType.Guilds => KalnTabType.Social,
        null or ScreenType.Home or ScreenType.Quests or ScreenType.Achievements or ScreenType.Inbox or ScreenType.DoduvAdo or ScreenType.BattlePass => KalnTabType.Home,
        _ => KalnTabType.Battle,
    };

    /// <returns>None for pages that only other pages lead to.</returns>
    internal static ScreenType? ScreenOf(Type page) => page.GetCustomAttribute<RouteAttribute>()?.Screen;

    /// <summary>Where newer rules may take over, and how the log calls these places.</summary>
    private static readonly Dictionary<ScreenType, string> _reloads = new()
    {
        [ScreenType.Home] = "Home", [ScreenType.Shop] = "StoreMenu", [ScreenType.BattleGameModes] = "GameModes", [ScreenType.HeroCollection] = "Collection",
    };

    private bool Show(ScreenType screen, Action<PageScreen> prepare)
    {
        // Late answers lead to pages too, and nobody would get back from there.
        if (RunningBattle.IsBattleActive)
        {
            KalnViewLogger.Log($"The page {screen} does not open during a battle", LogTopic.UI, LogLevel.Warning);
            return false;
        }
        if (_reloads.TryGetValue(screen, out var context)) Globals.Get()?.LoadGameConfigIfUpdated(context);
        if (GetHandle(screen)?.Get() is not { } page)
        {
            if (_missing.TryAdd(screen, true)) KalnViewLogger.Log($"The page {screen} is not there yet", LogTopic.UI, LogLevel.Warning);
            ComingSoon.Tell();
            return false;
        }
        ComingSoon.Forget();
        _currentScreen = screen;
        KalnViewLogger.SetCustomKey(KalnLoggerCustomKey.CurrentlyRenderedScreen, ToString());
        if (_remember.TryGetValue(screen, out var remember)) remember(this);
        FpsTracker.GetSingleton().BeginContext(screen switch { ScreenType.HeroDetails => "Details", ScreenType.HeroCollection => "Collection", ScreenType.BattleCampaign => "Campaign", _ => $"{screen}" });
        // The gate belongs to the shop, and some ways lead straight there.
        if (IsOfShop(screen) && !IsScreenVisible(ScreenType.Shop) && !IsScreenVisible(ScreenType.SummoningPortal)) menus.Tracking.OnStoreTabOpened();
        prepare(page);
        page.Show();
        return true;
    }

    private static bool IsOfShop(ScreenType screen) => screen is ScreenType.Shop or ScreenType.SummoningPortal;

    private IMenu<PageScreen>? GetHandle(ScreenType screen) => _handles.Value.TryGetValue(screen, out var handle) ? (IMenu<PageScreen>)handle.GetValue(menus)! : null;

    private static Dictionary<ScreenType, PropertyInfo> FindHandles()
    {
        Dictionary<ScreenType, PropertyInfo> found = [];
        foreach (var property in typeof(MenuSystems).GetProperties())
        {
            if (!property.PropertyType.IsAssignableTo(typeof(IMenu<PageScreen>))) continue;
            if (property.PropertyType.GenericTypeArguments[0].GetCustomAttribute<RouteAttribute>() is { } route) found.Add(route.Screen, property);
        }
        return found;
    }
}
