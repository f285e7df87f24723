using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed class BattleStartPage : MenuPage
{
    private const string Campaign = "campaign1";

    public override string Name => "battlestart";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("The first battle", menus => Preview(menus, 0, 0)),
        ("A boss, and raids", menus => Preview(menus, 10, 9)),
        ("Two raids for an upgrade", menus =>
        {
            Win(menus, 5);
            menus.viewCommandExecutor.ToHome(false);
            var loot = menus.Player.UnitProgression.GetUnlockedUnits()[0].GetUpgrades()[0].UpgradeId!;
            menus.Player.UpgradeProgression.AddUpgradeLocally(loot, 2);
            menus.viewCommandExecutor.RaidLocation(Campaign, 4, CampaignType.Standard, null, menus.Player.UpgradeProgression.GetUpgrade(loot));
            ((ViewCommandExecutor)menus.viewCommandExecutor).RaidAgainLocation(Campaign, 4, CampaignType.Standard);
        }),
        ("No energy", menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            menus.Player.staminaProgression.Spend(menus.Player.staminaProgression.GetCurrentAmount() - 3);
            menus.viewCommandExecutor.ShowStaminaProductPopup();
        }),
    ];

    private static void Preview(MenuSystems menus, int won, int battle)
    {
        Win(menus, won);
        menus.viewCommandExecutor.ToHome(false);
        menus.viewCommandExecutor.ShowCampaignBattlePreviewPopup(Campaign, battle, CampaignType.Standard);
    }

    /// <summary>All battles up to there, with all stars.</summary>
    internal static LootResult Win(MenuSystems menus, int battles)
    {
        var campaign = menus.Player.campaignProgressions.GetCampaign(CampaignType.Standard, Campaign)!;
        var loot = LootResult.Empty();
        for (var i = 0; i < battles; i++)
        {
            campaign.MarkAllPendingLocationsAsReached();
            loot = campaign.CompleteLocation(new(new(), Placeholder.Of<IBattleStatisticQuery>(), [], [], []), i, BattleEndScreen.MaxStars, false, 0, 0);
            menus.Player.UnitProgression.UnlockAllPendingUnits();
        }
        campaign.MarkAllPendingLocationsAsReached();
        while (menus.Player.playerProgression.HasUnclaimedPowerLevelUp()) menus.Player.playerProgression.ClaimPowerLevelUp();
        return loot;
    }
}
