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

/// <summary>Marks a class as the page for a screen type. Together with its property in <see cref="MenuSystems"/> this is all that the navigation needs to open it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RouteAttribute(ScreenType screen) : Attribute
{
    public ScreenType Screen => screen;
}

/// <summary>A page that can be opened at one of its places, which are defined in <c>Places.cs</c>.</summary>
public interface IOpensAt<in T>
{
    /// <summary>Called before the page is shown.</summary>
    void OpenAt(T place);
}

/// <summary>Opens pages. The player's actions go through <see cref="IViewCommandExecutor"/>.</summary>
public sealed partial class KalnNavigation(MenuSystems menus)
{
    private static readonly Lazy<Dictionary<ScreenType, PropertyInfo>> _handles = new(FindHandles);
    private static readonly ConcurrentDictionary<ScreenType, bool> _missing = new();

    private ScreenType _currentScreen = ScreenType.Home;

    public ScreenType GetCurrentScreen() => _currentScreen;

    /// <summary>The present screen, for reports of crashes.</summary>
    public override string ToString() => $"[KalnNavigation ({_currentScreen})]";

    public bool IsScreenVisible(ScreenType screenType) => GetIfVisible(screenType) != null;

    /// <summary>Whether a page exists for the screen type.</summary>
    public bool Has(ScreenType screenType) => _handles.Value.ContainsKey(screenType);

    /// <summary>The screen types of all pages.</summary>
    public IEnumerable<ScreenType> Pages => _handles.Value.Keys.Order();

    /// <summary>The page; null while it is hidden.</summary>
    public PageScreen? GetIfVisible(ScreenType screenType) => GetHandle(screenType) is { } menu && menu.IsInstantiated() && menu.Get() is { } page && !page.IsHidden() ? page : null;

    /// <returns>False when the page does not exist, which was shown to the player.</returns>
    public bool ShowScreenAndHideOthers(ScreenType screen) => Show(screen, _ => { });

    /// <inheritdoc cref="ShowScreenAndHideOthers(ScreenType)"/>
    /// <param name="place">The place on the page, for pages that can be opened at one.</param>
    public bool ShowScreenAndHideOthers<T>(ScreenType screen, T place) => Show(screen, page => (page as IOpensAt<T>)?.OpenAt(place));

    /// <summary>Makes a handle for a page that is built when it is first needed and stays hidden until it is opened.</summary>
    public IMenu<T> CreateMenu<T>(Action<T>? initCallback = null) where T : PageScreen => menus.CreateMenuExternally(initCallback);

    /// <summary>The tab to which a page belongs.</summary>
    public static KalnTabType TabOf(Type page) => ScreenOf(page) switch
    {
        { } screen when IsOfShop(screen) => KalnTabType.Shop,
        ScreenType.HeroCollection or ScreenType.HeroDetails or ScreenType.Inventory or ScreenType.ElderShop => KalnTabType.HeroCollection,
        ScreenType.Guilds => KalnTabType.Social,
        null or ScreenType.Home or ScreenType.Quests or ScreenType.Achievements or ScreenType.Inbox or ScreenType.DoduvAdo or ScreenType.BattlePass => KalnTabType.Home,
        _ => KalnTabType.Battle,
    };

    /// <returns>Null for pages that can only be reached through another one.</returns>
    internal static ScreenType? ScreenOf(Type page) => page.GetCustomAttribute<RouteAttribute>()?.Screen;

    /// <summary>The pages on which a newer configuration may be loaded, with their names in the log.</summary>
    private static readonly Dictionary<ScreenType, string> _reloads = new()
    {
        [ScreenType.Home] = "Home", [ScreenType.Shop] = "StoreMenu", [ScreenType.BattleGameModes] = "GameModes", [ScreenType.HeroCollection] = "Collection",
    };

    private bool Show(ScreenType screen, Action<PageScreen> prepare)
    {
        // A late answer of the server could open a page during a battle, from which there would be no way back.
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
        // The gate to the shop is tracked here, as some buttons lead directly to a place in the shop.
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
