using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The face and name of another player. The user of the widget decides what a tap does.</summary>
public sealed class PlayerIdentityWidget : PoolableWidget
{
    private const float FaceSize = 96;

    private RectTransform _avatarContainer = null!;
    private TextLabel _playerName = null!;
    private PlayerAvatarWidget? _avatarWidget;
    private ViewData? _lastData;

    /// <param name="OnAvatarClicked">Called with the data and the tapped object; null when the player can't be tapped.</param>
    /// <param name="OnPlayerNameLocalize">Writes the name, for one that is a term.</param>
    public sealed record ViewData(string PlayerName, AvatarData Avatar, Action<ViewData, Transform>? OnAvatarClicked, Action<Localize>? OnPlayerNameLocalize = null);

    public void Show(ViewData data)
    {
        if (_avatarWidget == null) _avatarWidget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _avatarContainer);
        if (_lastData == null || _lastData.Avatar.AvatarId != data.Avatar.AvatarId || _lastData.Avatar.FrameId != data.Avatar.FrameId || _lastData.OnAvatarClicked == null != (data.OnAvatarClicked == null))
            _avatarWidget.Show(data.Avatar, onPressed: _ => HandleClicked(_avatarContainer), isTappable: data.OnAvatarClicked != null);
        if (data.OnPlayerNameLocalize != null) _playerName.Say(data.OnPlayerNameLocalize);
        else _playerName.Say(PlayerText.Of(data.PlayerName));
        _lastData = data;
    }

    public override void ReturnToPool()
    {
        (_avatarWidget, _lastData) = (null, null);
        base.ReturnToPool();
    }

    protected override void Build()
    {
        this.AsRow(16);
        _avatarContainer = Shape.New<RectTransform>("Face", "", this).Size(FaceSize, FaceSize);
        _playerName = Text("", "heading", this).Grow().Tap(() => HandleClicked(_playerName.Transform));
    }

    private void HandleClicked(Transform tapped) => _lastData?.OnAvatarClicked?.Invoke(_lastData, tapped);
}
