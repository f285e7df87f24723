using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The field with a player's name, which the owner can make editable.</summary>
public sealed class PlayerNameEditWidget : Behaviour
{
    internal InputField NameText = null!;
    private IPlayerProgression _playerProgression = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private bool _verifyOnEndEditing, _canEdit;
    private string _name = null!, _newName = null!;

    /// <summary>Adds the widget to an existing field.</summary>
    public static PlayerNameEditWidget Create(InputField field)
    {
        var it = field.SceneObject.Add<PlayerNameEditWidget>();
        it.NameText = field;
        return it;
    }

    /// <param name="verifyOnEndEditing">Whether a new name is checked as soon as the player has typed it; otherwise <see cref="VerifyName"/> has to be called.</param>
    public void Init(IPlayerProgression playerProgression, IViewCommandExecutor viewCommandExecutor, bool verifyOnEndEditing)
    {
        (_playerProgression, _viewCommandExecutor, _verifyOnEndEditing) = (playerProgression, viewCommandExecutor, verifyOnEndEditing);
        NameText.Ended.Remove(OnEndNameEdit);
        NameText.Ended.Add(OnEndNameEdit);
    }

    public void Show() => Show(_playerProgression.GetName());

    public void Show(string? name)
    {
        _name = _newName = name ?? "";
        NameText.SetSilently(_name);
    }

    public void ChangeEditable(bool canEdit)
    {
        Enabled = _canEdit = NameText.Interactable = canEdit;
        NameText.ReadOnly = !canEdit;
    }

    /// <returns>False when the name is not allowed. The old name then stays.</returns>
    public bool VerifyName()
    {
        if (!_canEdit) return true;
        if (_viewCommandExecutor.UpdatePlayerName(_newName) == ChangePlayerNameResult.OK)
        {
            _name = _newName;
            return true;
        }
        Show(_name);
        _viewCommandExecutor.ShowMessagePopup(KalnLocalization.Ui.PlayerNameEdit_InvalidNameError(PlayerProgression.MIN_NAME_LENGTH, PlayerProgression.MAX_NAME_LENGTH), OnErrorAlertOkButtonPressed, showCancel: false);
        return false;
    }

    /// <summary>Opens the field for typing, if the name can be changed.</summary>
    public void OnEditNamePressed()
    {
        if (_canEdit) Select();
    }

    /// <summary>After the message about a name that is not allowed, the player can type another one.</summary>
    public void OnErrorAlertOkButtonPressed() => OnEditNamePressed();

    public void Select() => NameText.Activate();

    private void OnEndNameEdit(string newValue)
    {
        if (!_canEdit) return;
        if (string.IsNullOrWhiteSpace(newValue))
        {
            NameText.SetSilently(_name);
            return;
        }
        _newName = newValue;
        if (_verifyOnEndEditing) VerifyName();
    }
}
