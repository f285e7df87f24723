using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A row that asks the guild for an upgrade, or says why that is not possible.</summary>
internal sealed class AskGuildRow : Behaviour
{
    private const int FramesOfCooldown = 60;

    private MenuSystems _menus = null!;
    private IUpgradeModel? _upgrade;
    private Level? _missingLevel;
    private Action _onAsked = null!;
    private int _counter;
    private Image _sign = null!;
    private TextLabel _whyNot = null!;
    private Button _ask = null!;

    private UserProgression Player => _menus.Player;

    public static AskGuildRow Create(EngineObject parent, MenuSystems menus)
    {
        var row = Row(parent, 18, "line");
        var it = row.SceneObject.Add<AskGuildRow>();
        it._menus = menus;
        it._sign = Sign("flag", "own+30", row, 64);
        var words = Stack(row, 2).Grow();
        Text("UI/Upgrade_AskGuild", "heading", words);
        it._whyNot = Text("", "caption", words).In("muted+20");
        it._ask = Act("UI/Upgrade_Ask", "button", row, it.OnAskGuildTapped).TellWhyNot(it.WhyNot);
        return it;
    }

    /// <param name="missingLevel">The level that the hero needs first; null when the upgrade could be used at once.</param>
    /// <param name="onAsked">Called when the request stands in the guild's chat.</param>
    public void Show(IUpgradeModel upgrade, Level? missingLevel, Action onAsked)
    {
        (_upgrade, _missingLevel, _onAsked) = (upgrade, missingLevel, onAsked);
        Refresh();
    }

    public void OnAskGuildTapped()
    {
        if (_upgrade is not { } upgrade) return;
        if (WhyNot() is { } reason) _menus.FlyoutManager.ShowGenericMessage(reason, _ask.SceneObject);
        else _menus.viewCommandExecutor.CreateGuildGiftRequest(RewardType.Upgrade, upgrade.Id, error =>
        {
            // The reason may be known by now; without one the server has not answered.
            if (error != null) _menus.FlyoutManager.ShowGenericMessage(WhyNot() ?? (text => text.Show("UI/ApplyUnitUpgradePopup_AskGuildButton_BeOnline")), _ask.SceneObject);
            // If the popup shows another upgrade by now, it stays open.
            else if (_upgrade?.Id == upgrade.Id) _onAsked();
        });
    }

    /// <summary>The time until the next request passes while the popup is open.</summary>
    protected override void OnFixedStep()
    {
        if (_upgrade == null || ++_counter < FramesOfCooldown) return;
        _counter = 0;
        Refresh();
    }

    /// <summary>Shows whether the guild can be asked, so that the player need not tap to find out.</summary>
    private void Refresh()
    {
        var (whyNot, isLocked) = (WhyNot(), CanAsk() == CanAskGuildForUpgrade.GuildsNotUnlocked);
        _whyNot.SceneObject.SetActive(whyNot != null);
        if (whyNot != null) _whyNot.Say(whyNot);
        _ask.Style(whyNot == null ? "button" : "button.off").GetInChildren<TextLabel>(inactive: true)[0].In(whyNot == null ? "text" : "muted");
        (_sign.Sprite, _sign.Color) = (Theme.Icon(isLocked ? "lock" : "flag"), Theme.Color(isLocked ? "muted" : "own+30"));
    }

    private CanAskGuildForUpgrade CanAsk() => Player.guildProgression.CanAskGuildForUpgrade(_upgrade!, _missingLevel == null);

    private Action<Localize>? WhyNot()
    {
        if (_upgrade == null || CanAsk() is var answer && answer == CanAskGuildForUpgrade.Yes) return null;
        // Before the first campaign is won, the power level alone does not unlock guilds.
        if (answer == CanAskGuildForUpgrade.GuildsNotUnlocked && !Player.FeatureUnlocker.CanDownloadDLC())
            return text => text.Show("UI/Guilds_AfterFirstCampaign", ("POWER_LEVEL", Player.FeatureUnlocker.PowerLevelNeededToUnlockGuilds));
        return text => text.Show(
            "UI/ApplyUnitUpgradePopup_AskGuildButton_" + answer switch
            {
                CanAskGuildForUpgrade.CooldownNotOver => "Cooldown", CanAskGuildForUpgrade.UpgradeTooRare => "TooRare", CanAskGuildForUpgrade.NotOnline => "BeOnline",
                CanAskGuildForUpgrade.GuildsNotUnlocked => "UnlockGuilds", CanAskGuildForUpgrade.NotReachedXpLevel => "NotReachedXpLevel", _ => "JoinGuild",
            },
            ("TIME_LEFT", KalnLocalization.Time.DaysHoursMinutesFormat(Player.guildProgression.RemainingGiftingRequestCooldown()).TrimStart()),
            ("POWER_LEVEL", Player.FeatureUnlocker.PowerLevelNeededToUnlockGuilds), ("XP_LEVEL", _missingLevel));
    }
}
