using KalnMeta;

namespace KalnClient;

/// <summary>The player's profile, and where it is changed.</summary>
public sealed class ProfilePage : MenuPage
{
    public const string New = "New", Own = "Own", Avatars = "Avatars", Halls = "Halls", Other = "Other";

    public override string Name => "profile";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Own, Open), (Avatars, menus =>
        {
            Open(menus);
            menus.playerProfile.Get()!.HandleEditAvatar();
        }),
        (Halls, menus =>
        {
            Open(menus);
            menus.playerProfile.Get()!.HandleEditThemeAndOrnament();
        }),
        (New, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
        }),
        (Other, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.viewCommandExecutor.ShowPlayerProfilePopup("somebody", "Aldery", AvatarData.CreateDefault());
        }),
    ];

    private void Open(MenuSystems menus)
    {
        Grow();
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
    }
}
