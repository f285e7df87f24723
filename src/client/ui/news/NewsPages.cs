
/*
 * Pairs names of states with actions that bring the news screen into them: an action prepares the
 * player's data where needed and then runs the news command, without an id for the list or with an
 * entry's id for a post.
 */
namespace KalnClient;

public sealed class NewsPages : MenuPage
{
    public const string List = "List", Post = "Post", FromHome = "From home", Empty = "Empty", Gone = "Gone";

    public override string Name => "newsscreen";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (List, menus =>
        {
            Grow(battles: 16);
            menus.Player.NewsfeedProgression.MarkPostsAsSeen(["calendar", "upgrades"]);
            menus.viewCommandExecutor.ToDoduvAdo();
        }),
        (Post, menus => Open(menus, "guildWar")),
        (FromHome, menus => Open(menus, "machines")),
        ("Picture inside", menus => Open(menus, "legend")),
        (Empty, menus =>
        {
            ((LocalNews)menus.Player.NewsfeedManager).Take([]);
            // The empty list goes in first, so that the screen opens on it.
            menus.viewCommandExecutor.ToDoduvAdo();
        }),
        (Gone, menus => Open(menus, "nobodyKnows")),
    ];

    private void Open(MenuSystems menus, string entryId)
    {
        Grow(battles: 16);
        menus.viewCommandExecutor.ToDoduvAdo(entryId);
    }
}
