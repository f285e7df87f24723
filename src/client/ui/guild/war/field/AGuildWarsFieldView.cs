using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A page on the ground of one side, in one phase of a war. When the phase ends, so does what can be done there.</summary>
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

    /// <summary>Whoever comes back from a hero or the shop finds the war as it is now.</summary>
    public sealed override void Show()
    {
        if (!CanStillOpen)
        {
            ViewCommandExecutor.ToGuildWars(true);
            return;
        }
        // The player may come from another zone, or from the other side.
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

    /// <summary>The phase goes on.</summary>
    protected virtual void OnWarChanged()
    {
        Menus.Refresh();
        War.TellResults(isUpdate: true);
    }

    /// <summary>The enemy's ground lies in another light than the guild's own.</summary>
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
