#nullable disable annotations
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A player's picture in its frame.</summary>
public sealed partial class PlayerAvatarWidget : PoolableWidget
{
    private Image _picture, _frame, _lock;
    private Button _button;
    private Action<AvatarData> _onPressed;
    private AvatarData _avatar;

    public void Show(AvatarData avatar, bool isSelected = false, bool isLocked = false, Action<AvatarData> onPressed = null, bool isTappable = false)
    {
        (_avatar, _onPressed, _button.Interactable) = (avatar, onPressed, isTappable);
        // Avatars are named after a unit and its look.
        _picture.Sprite = RewardWidget.PictureOf(avatar.AvatarId ?? AvatarData.UNKNOWN_AVATAR);
        _frame.Style(isSelected ? "frame.highlight" : "frame");
        _lock.SceneObject.SetActive(isLocked);
    }

    protected override void Build()
    {
        _picture = Shape.New<Image>("Picture", "icon", this).Stretch();
        _frame = Shape.New<Image>("Frame", "frame", this).Stretch(-4, -4, -4, -4);
        _lock = Sign("lock", "text", this, Align.MiddleCenter, 0, 0, RectTransform.SizeDelta.X / 2);
        _frame.RaycastTarget = true;
        _button = SceneObject.Add<Button>();
        _button.Target = _frame;
        _button.Clicked.Add(() => _onPressed?.Invoke(_avatar));
    }
}
