/*
 * Tracks the accepted versions of the terms and the steps towards deleting the account. The
 * required versions come from the global config, and the accepted ones and the deletion state from
 * ITermsOfServiceProgressionData. A change is first made there, then saved immediately, and then
 * sent to the server if the server has to know. So what the player chose is stored on the device
 * even when the call to the server fails.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Which terms the player has accepted, and the wish to have the account deleted. Every change is written at once.</summary>
public interface ITermsOfServiceProgression
{
    void AcceptTermsOfService(TermsOfServiceType type);

    /// <summary>Whether the player still has to accept these terms. Korean-speaking players in Korea have their own.</summary>
    bool NeedsToAcceptTermsOfService(TermsOfServiceType type);
    bool IsFirstTimeTermsOfServiceAreAsked(TermsOfServiceType type);
    bool IsKoreanInKorea();
    void Fake_ResetTermsOfService();
    bool IsUserDeletionConfirmedByPlayer();
    void ConfirmUserDeletionByPlayer(bool cheat);
    RtbfState? GetRightToBeForgottenState();
    void RequestToBeForgotten();
    void CancelAccountRequestToBeForgotten();

    /// <summary>For developers: makes this device forget the request for deletion, whatever became of the account.</summary>
    void CheatUndoResetRightToBeForgotten();
}

public class TermsOfServiceProgression(
    ITermsOfServiceProgressionData termsOfServiceProgressionData, GlobalConfigValuesDto? globalConfigValues, IGameEventService gameEventService,
    IUserProgressionSave userProgressionSave, IKalnLogger logger, IDeviceData deviceData, IFeatureUnlockerSettings featureUnlockerSettings)
    : ITermsOfServiceProgression
{
    private const string Korea = "KR", Korean = "ko";

    /// <summary>
    /// Starts as the constructor's value and is replaced by UpdateConfig, so read this field and
    /// not the parameter.
    /// </summary>
    private GlobalConfigValuesDto? _globalConfigValues = globalConfigValues;

    public void UpdateConfig(GlobalConfigValuesDto? globalConfigValues) => _globalConfigValues = globalConfigValues;
    /// <summary>
    /// Without a config, version 1 is required, so a new player is still asked.
    /// </summary>
    public int GetHighestAvailableTermsOfService() => _globalConfigValues?.highestRequiredTermsOfService ?? 1;
    public int GetHighestAvailableKoreanTermsOfService() => _globalConfigValues?.highestRequiredKoreanTermsOfService ?? 1;
    public int GetHighestAvailableKoreanPrivacyPolicy() => _globalConfigValues?.highestRequiredKoreanPrivacyPolicy ?? 1;

    /// <summary>
    /// Accepts the version that is required now. If the config later asks for a higher one, the
    /// player is asked again.
    /// </summary>
    public void AcceptTermsOfService(TermsOfServiceType type)
    {
        int version = GetRequiredVersion(type);
        logger.AddBreadcrumb("Accept TOS: {0}", version);
        termsOfServiceProgressionData.SetHighestAcceptedTermsOfService(type, version);
        Save();
        gameEventService.AcceptTerms(type, version);
    }

    public bool NeedsToAcceptTermsOfService(TermsOfServiceType type)
    {
        // Leaves out terms meant for other players. For a Korean in Korea both sides are true for
        // the regular terms, which are skipped; for anybody else both are false for the two Korean
        // types, which are skipped then.
        if (IsKoreanInKorea() == (type == TermsOfServiceType.RegularTermsOfService)) return false;
        int accepted = termsOfServiceProgressionData.GetHighestAcceptedTermsOfService(type);
        // Having accepted 2 when 3 is required gives true, having accepted 3 gives false. The
        // check for 0 matters if the config requires version 0: terms never accepted still have to
        // be.
        return accepted == 0 || accepted < GetRequiredVersion(type);
    }

    public bool IsFirstTimeTermsOfServiceAreAsked(TermsOfServiceType type) => termsOfServiceProgressionData.GetHighestAcceptedTermsOfService(type) == 0;

    /// <summary>
    /// The toggle alone is enough. Otherwise both the country and the language must fit: "ko-KR" in
    /// KR does, "en-US" in KR doesn't, and neither does a missing locale.
    /// </summary>
    public bool IsKoreanInKorea() =>
        featureUnlockerSettings.IsFeatureToggleEnabled(FeatureToggle.FakeBeingKoreanInKorea)
        || deviceData.GetTwoLetterCountryCode() == Korea && deviceData.GetLocale()?.StartsWith(Korean, StringComparison.OrdinalIgnoreCase) == true;

    public void Fake_ResetTermsOfService()
    {
        termsOfServiceProgressionData.ResetTermsOfService();
        Save();
    }

    public bool IsUserDeletionConfirmedByPlayer() => termsOfServiceProgressionData.IsUserDeletionConfirmedByPlayer();

    /// <summary>
    /// Records two steps: the player's confirmation before the call, and the server's when it
    /// answers without an error. After an error the player's confirmation stays stored and the
    /// server's is missing.
    /// </summary>
    public void ConfirmUserDeletionByPlayer(bool cheat)
    {
        // Once the deletion is confirmed there is nothing left to send.
        if (GetRightToBeForgottenState() == RtbfState.DELETION_CONFIRMED) return;
        termsOfServiceProgressionData.SetUserDeletionConfirmedByPlayer();
        Save();
        gameEventService.ConfirmUserRequestToBeForgotten(error =>
        {
            if (error != null) return;
            termsOfServiceProgressionData.SetUserDeletionConfirmedByServer();
            Save();
        }, cheat);
    }

    public RtbfState? GetRightToBeForgottenState() => termsOfServiceProgressionData.GetRightToBeForgottenState();

    public void RequestToBeForgotten()
    {
        // Keeps a repeated tap from sending a second request while one is recorded.
        if (GetRightToBeForgottenState() == RtbfState.REQUESTED) return;
        termsOfServiceProgressionData.SetRequestAccountDeletion();
        Save();
        gameEventService.RequestAccountDeletion();
    }

    /// <summary>
    /// Clears the request on the device without waiting for the server. Unlike the request, it
    /// doesn't look at the current state first.
    /// </summary>
    public void CancelAccountRequestToBeForgotten()
    {
        termsOfServiceProgressionData.CancelAccountRequestToBeForgotten();
        Save();
        gameEventService.CancelUserRequestToBeForgotten();
    }

    /// <summary>
    /// Does the same to the local data as the real cancellation, but sends nothing to the server.
    /// </summary>
    public void CheatUndoResetRightToBeForgotten()
    {
        termsOfServiceProgressionData.CancelAccountRequestToBeForgotten();
        Save();
    }

    /// <summary>
    /// The two Korean documents have version numbers of their own; any other type uses that of the
    /// regular terms.
    /// </summary>
    private int GetRequiredVersion(TermsOfServiceType type) => type switch
    {
        TermsOfServiceType.KoreanTermsOfService => GetHighestAvailableKoreanTermsOfService(),
        TermsOfServiceType.KoreanPrivacyPolicy => GetHighestAvailableKoreanPrivacyPolicy(),
        _ => GetHighestAvailableTermsOfService(),
    };

    private void Save() => userProgressionSave.SaveImmediately(UserProgressionSaveType.All);
}
