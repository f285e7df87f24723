using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Base class for pages with the zones of one side. They close when the phase of the war ends.</summary>
public abstract class AGuildWarsFieldView : PageScreen, IGuildWarsStateChangedListener
{
    protected FrontLineAffiliation Side { get; set; }
    protected GuildWarsStatus Phase { get; set; }
    protected ConnectivityChecker Connection { get; set; } = null!;

    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected internal override KalnTabType Tab => KalnTabType.Battle;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources => WithAmmoOrEnergy(ResourceBarContentType.GuildWarCurrency);

    protected UserProgression Player => Menus.Player;
    protected GuildWarsScreen War => Menus.guildWarsScreen.Get()!;
    protected (IGuildWarsSharedState? War, GuildWarsStatus Status) Current => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState();

    protected override bool CanStillOpen => Current.War != null && Current.Status == Phase;

    /// <summary>When the player returns from another page, the present state of the war is shown.</summary>
    public sealed override void Show()
    {
        if (!CanStillOpen)
        {
            ViewCommandExecutor.ToGuildWars(true);
            return;
        }
        // The page may be open already for another zone or side, so that the listener is removed first.
        Player.GuildWarsSharedStateFetcher.Listen(this, false);
        Player.GuildWarsSharedStateFetcher.Listen(this, true);
        base.Show();
        Connection.Enable();
        OnShown();
    }

    protected virtual void OnShown() { }

    protected internal override void PlayAmbience(SoundPlayer sounds) => sounds.OnGuildWarsScreen(GuildWarsScreen.Ambience);

    public void HandleOnGuildWarsStateChanged()
    {
        if (IsHidden()) return;
        if (CanStillOpen) OnWarChanged();
        else ViewCommandExecutor.ToGuildWars(true);
    }

    /// <summary>Called when the war has changed, but not its phase.</summary>
    protected virtual void OnWarChanged()
    {
        Menus.Refresh();
        War.TellResults(isUpdate: true);
    }

    /// <summary>The enemy's landscape has another light than that of the player's guild.</summary>
    protected void Light(PageStage stage)
    {
        var isEnemy = Side == FrontLineAffiliation.Enemy;
        stage.Light(isEnemy ? CampaignLand.Mood with { Haze = new(0.20f, 0.14f, 0.20f) } : CampaignLand.Mood, CampaignLand.Ambient);
        stage.Camera.Background = Color.Rgb(isEnemy ? 0x704D58 : 0x707991);
    }

    protected void StopSwitching()
    {
        War.ClearSwitchPlayerData();
        Refresh();
    }

    protected override void HideInternal()
    {
        Player.GuildWarsSharedStateFetcher.Listen(this, false);
        Connection.Disable();
        base.HideInternal();
    }
}
