using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>A player's name, which its owner can change where that is offered.</summary>
public sealed class PlayerNameEditWidget : Behaviour
{
    internal InputField NameText = null!;
    private IPlayerProgression _playerProgression = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private bool _verifyOnEndEditing, _canEdit;
    private string _name = null!, _newName = null!;

    /// <summary>Around a field that is there.</summary>
    public static PlayerNameEditWidget Create(InputField field)
    {
        var it = field.SceneObject.Add<PlayerNameEditWidget>();
        it.NameText = field;
        return it;
    }

    /// <param name="verifyOnEndEditing">A new name counts at once; otherwise with <see cref="VerifyName"/>.</param>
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

    /// <returns>False when the name cannot be taken. The old one stays.</returns>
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

    /// <summary>The player wants to type.</summary>
    public void OnEditNamePressed()
    {
        if (_canEdit) Select();
    }

    /// <summary>Whoever has read why a name cannot be taken types another one.</summary>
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
