/*
 * Keeps the language of the running game and the language code in the player's progress in step.
 * The constructor subscribes to language changes and then reconciles once: a saved code wins over
 * the current language, and without one the current language is stored. Later changes go through
 * the handler, which informs the server, the progress data and tracking.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Stores the language in the player's account and tells the server. A choice on another device applies here, too.</summary>
public sealed class LanguageManager
{
    private readonly IGameEventService _gameEventService;
    private readonly IPlayerProgressionData _playerProgressionData;
    private readonly ITracking _tracking;
    private readonly IUserProgressionSave _userProgressionSave;

    public LanguageManager(IGameEventService gameEventService, IPlayerProgressionData playerProgressionData, ITracking tracking, IUserProgressionSave userProgressionSave)
    {
        (_gameEventService, _playerProgressionData, _tracking, _userProgressionSave) = (gameEventService, playerProgressionData, tracking, userProgressionSave);
        // Subscribed before the first reconciliation, so that a switch made there can already
        // reach the handler.
        KalnLocalization.Languages.OnLanguageChanged += HandleOnLanguageChanged;
        SetLanguageCodeIfNecessary();
    }

    public void SetLanguageCodeIfNecessary()
    {
        if (KalnLocalization.Languages.IsGiven) return;
        var current = Engine.Terms.Language;
        if (_playerProgressionData.GetLanguageCode() is { Length: > 0 } saved)
        {
            // The language may come from a device with a newer version that has more of them.
            if (saved != current && KalnLocalization.Languages.GetSupportedLanguageCodes().Contains(saved)) KalnLocalization.Languages.ChangeLanguage(saved);
            // Also reached when the saved code is unsupported: the game keeps its current
            // language, and the account keeps its code instead of being overwritten.
            return;
        }
        _playerProgressionData.SetLanguageCode(current);
        _gameEventService.SetLanguageCode(current, KalnLocalization.Languages.IsCurrentLanguageDeviceDefault());
    }

    public void HandleOnLanguageChanged(string previousLanguageCode, string newLanguageCode)
    {
        _gameEventService.SetLanguageCode(newLanguageCode, KalnLocalization.Languages.IsCurrentLanguageDeviceDefault());
        _playerProgressionData.SetLanguageCode(newLanguageCode);
        // Has to follow the assignment above, so that the save includes the new code.
        _userProgressionSave.Save(UserProgressionSaveType.All);
        _tracking.TrackLanguageChanged(previousLanguageCode, newLanguageCode);
    }
}
