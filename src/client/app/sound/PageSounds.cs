/*
 * Finds the sound context of a page through the screen in its RouteAttribute, enters it when the
 * page is shown and leaves it when the page is hidden. Nothing is stored, as both methods derive
 * the same context from the page's type.
 */
using System.Reflection;

namespace KalnClient;

/// <summary>Plays the sounds of each menu page while it is shown.</summary>
public static class PageSounds
{
    public static void OnShow(PageScreen page)
    {
        if (SoundPlayer.Instance is not { } sounds) return;
        if (ContextOf(ScreenOf(page)) is { } context) sounds.OnEnterContext(context);
        // The ambience doesn't depend on the context, so a page without one still gets here.
        page.PlayAmbience(sounds);
    }

    public static void OnHide(PageScreen page)
    {
        if (ContextOf(ScreenOf(page)) is { } context) SoundPlayer.Instance?.OnExitContext(context);
    }

    private static ScreenType? ScreenOf(PageScreen page) => page.GetType().GetCustomAttribute<RouteAttribute>()?.Screen;

    private static SoundContext? ContextOf(ScreenType? screen) => screen switch
    {
        ScreenType.Home or ScreenType.BattlePass => SoundContext.Home,
        ScreenType.Shop or ScreenType.SummoningPortal => SoundContext.Shop,
        ScreenType.HeroCollection => SoundContext.Collection,
        ScreenType.HeroDetails => SoundContext.HeroDetails,
        ScreenType.Quests => SoundContext.Quest,
        ScreenType.BattleCampaign => SoundContext.Campaign,
        ScreenType.Guilds => SoundContext.Guilds,
        ScreenType.GuildBoss => SoundContext.GuildBoss,
        _ => null,
    };
}
