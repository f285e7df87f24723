/*
 * Puts the menu into named states of the referral popups, filled with sample data. Two states go
 * through Open, which writes the data before showing the popup; the third only shows the
 * interstitial.
 */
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
            new() { userId = "guild-greyanchor~3~30", reachedMilestone = new(PlayerReferralMilestoneType.CODE_ENTERED), gemsCollected = 50 }, new() { userId = "guild-greyanchor~5~30", gemsCollected = 0 },
            new() { userId = "guild-greyanchor~8~30" },
        ], new() { userId = "guild-greyanchor~2~30" })),
        ("Invitation", menus =>
        {
            // Bypasses Open, so this state writes no referral data of its own.
            menus.viewCommandExecutor.ToHome(false);
            menus.playerReferralInterstitialPopup.Get()!.Show();
        }),
    ];

    private void Open(MenuSystems menus, List<ReferralPlayerInfoDto> friends, ReferralPlayerInfoDto? referrer = null)
    {
        // Show takes no arguments, so the sample must be in the player's data first. Without a
        // referrer, null is written.
        Player.Data.referral.SyncFromPlayerState(new() { referralCode = "KAL7N4RS", referredPlayers = friends, referringPlayer = referrer });
        menus.viewCommandExecutor.ToHome(false);
        menus.playerReferralPopup.Get()!.Show();
        Player.Services.Settle();
    }
}
