using KalnMeta;

namespace KalnClient;

public sealed class ReferralPages : MenuPage
{
    public const string Friends = "Friends", Nobody = "Nobody";

    public override string Name => "referral";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Nobody, menus => Open(menus, [])),
        (Friends, menus => Open(menus,
        [
            new() { userId = "friends~3~20", reachedMilestone = new(PlayerReferralMilestoneType.CODE_ENTERED), gemsCollected = 50 }, new() { userId = "friends~5~20", gemsCollected = 0 },
            new() { userId = "friends~8~20" },
        ], new() { userId = "friends~2~20" })),
        ("Invitation", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.playerReferralInterstitialPopup.Get()!.Show();
        }),
    ];

    private void Open(MenuSystems menus, List<ReferralPlayerInfoDto> friends, ReferralPlayerInfoDto? referrer = null)
    {
        Player.Data.referral.SyncFromPlayerState(new() { referralCode = "KAL7N4RS", referredPlayers = friends, referringPlayer = referrer });
        menus.viewCommandExecutor.ToHome(false);
        menus.playerReferralPopup.Get()!.Show();
        Player.Services.Settle();
    }
}
