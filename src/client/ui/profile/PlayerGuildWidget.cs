/*
 * Shows one of two rows, the player's guild or an offer to find one, and handles taps on both.
 * Build makes both rows; Show then picks one, fills it and remembers the callback and guild id
 * that OnTap uses later. The lock depends on the local player's progress, not on the guild shown,
 * and is read again at each tap. The emblem comes from the widget pool and is kept until
 * ReturnToPool.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The guild of a player, or a button to find one. While guilds are locked a tap tells what unlocks them.</summary>
public sealed class PlayerGuildWidget : PoolableWidget
{
    private const float EmblemSize = 92;

    private SceneObject _inGuildContainer = null!, _noGuildContainer = null!;
    private RectTransform _guildEmblemContainer = null!;
    private TextLabel _guildName = null!, _level = null!, _members = null!;
    private ImageDisabler _imageDisabler = null!;
    private GuildEmblemWidget? _currentEmblem;
    private Action<string>? _onTap;
    private string _currentGuildId = "";

    private bool AreGuildsUnlocked => Player.FeatureUnlocker.HasUnlockedGuilds();

    /// <param name="guildState">The guild; null for a player without one.</param>
    /// <param name="onTap">Called with the guild's id, which is empty for a player without a guild.</param>
    public void Show(GuildState? guildState, Action<string>? onTap = null)
    {
        _onTap = onTap;
        _inGuildContainer.SetActive(guildState != null);
        _noGuildContainer.SetActive(guildState == null);
        // A row without a callback can still be tapped while guilds are locked, because OnTap then
        // explains the lock and needs no callback. With guilds unlocked and onTap null, both rows
        // are inert.
        foreach (var line in (ReadOnlySpan<SceneObject>)[_inGuildContainer, _noGuildContainer]) line.Get<Button>()!.Interactable = onTap != null || !AreGuildsUnlocked;
        _currentGuildId = guildState?.Id ?? "";
        if (guildState != null)
        {
            // Repeated calls of Show reuse the emblem, so one is taken from the pool only when
            // none is held.
            if (_currentEmblem == null) _currentEmblem = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), _guildEmblemContainer);
            _currentEmblem.Show(guildState.EmblemId, guildLevel: guildState.Level.GetValue());
            _guildName.Text = PlayerText.Of(guildState.Name);
            _level.Say("UI/PlayerProfilePopup_GuildLevel", ("LEVEL", guildState.Level.GetValue()));
            _members.Text = $"{guildState.Members.Count}/{guildState.MaxMembersAmount}";
        }
        UpdateLockedState();
    }

    /// <summary>
    /// Affects only the shield in the row without a guild, as the ImageDisabler sits on that
    /// picture.
    /// </summary>
    public void UpdateLockedState() => _imageDisabler.SetEnabled(AreGuildsUnlocked);

    public void OnTap()
    {
        if (AreGuildsUnlocked)
        {
            _onTap?.Invoke(_currentGuildId);
            return;
        }
        var (_, flyout, parameters) = APowerLevelGameModeButton.WhatOpens(Player.FeatureUnlocker, Player.FeatureUnlocker.PowerLevelNeededToUnlockGuilds);
        // The widget may show the guild of another player although guilds are locked for this one.
        FlyoutManager?.ShowGenericMessage(label => label.Show(flyout, parameters), _inGuildContainer.ActiveSelf ? _inGuildContainer : _imageDisabler.SceneObject);
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // Without this, the next Show would go on using the emblem from before the return instead
        // of taking one from the pool.
        _currentEmblem = null;
    }

    protected override void Build()
    {
        this.AsStack(0);
        var inGuild = Line();
        _guildEmblemContainer = Shape.New<RectTransform>("Emblem", "", inGuild).Size(EmblemSize, EmblemSize);
        var texts = Stack(inGuild, 2).Grow();
        (_guildName, _level, _members) = (Text("", "heading", texts), Text("", "caption", texts), Text("", "heading", inGuild).In("gold"));
        var noGuild = Line();
        var join = Shape.New<RectTransform>("Join", "", noGuild).Size(EmblemSize, EmblemSize);
        Parts.Thing("shield", "rare", join, Align.MiddleCenter, 0, 0, EmblemSize);
        _imageDisabler = join.SceneObject.Add<ImageDisabler>();
        Text("UI/PlayerProfilePopup_NoGuild", "heading", noGuild).Grow();
        (_inGuildContainer, _noGuildContainer) = (inGuild.SceneObject, noGuild.SceneObject);

        // Both rows get the same tap handler, so OnTap works from the stored id and not from the
        // row.
        HorizontalLayout Line()
        {
            var line = Row(this, 18, "line");
            line.Padding = new(18, 24, 10, 10);
            line.Tap(OnTap);
            return line;
        }
    }
}
