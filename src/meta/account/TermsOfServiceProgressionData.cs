/*
 * Holds two separate pieces of saved account state: the highest accepted number for each kind of
 * terms, and how far a request to delete the account has come. The methods only change or read
 * fields; saving and talking to the server are left to their callers. Reading an accepted number
 * first carries the old single field over into the dictionary, so even a read can change what is
 * saved.
 */
namespace KalnMeta;

/// <summary>Which terms were accepted, and whether the account is to be deleted.</summary>
public interface ITermsOfServiceProgressionData
{
    /// <summary>0 when none were accepted.</summary>
    int GetHighestAcceptedTermsOfService(TermsOfServiceType type);
    void SetHighestAcceptedTermsOfService(TermsOfServiceType type, int number);
    void ResetTermsOfService();
    void SetRequestAccountDeletion();
    void SetUserDeletionConfirmedByServer();
    void SetUserDeletionConfirmedByPlayer();
    bool IsUserDeletionConfirmedByPlayer();
    RtbfState? GetRightToBeForgottenState();
    void CancelAccountRequestToBeForgotten();
    void Reset();
}

public class TermsOfServiceProgressionData : ITermsOfServiceProgressionData, ISavedRecord
{
    public Dictionary<TermsOfServiceType, int> highestAcceptedTermsOfServices = [];
    /// <summary>
    /// Null means that no deletion is asked for.
    /// </summary>
    public RtbfState? rightToBeForgottenShowState;
    /// <summary>The field of older states, before there were several kinds of terms.</summary>
    public int highestAcceptedTermsOfService;
    public bool rightToBeForgottenConfirmedByPlayer;

    public int GetHighestAcceptedTermsOfService(TermsOfServiceType type)
    {
        // Has to run before the line below, which would otherwise store 0 for the regular terms
        // and keep the old number out for good. With an old field of 3 and an empty dictionary,
        // the regular terms give 3 and another kind gives 0.
        MigrateOldTermsOfServiceIfNecessary();
        highestAcceptedTermsOfServices.TryAdd(type, 0);
        return highestAcceptedTermsOfServices[type];
    }

    public void SetHighestAcceptedTermsOfService(TermsOfServiceType type, int number) => highestAcceptedTermsOfServices[type] = number;
    public void ResetTermsOfService() => highestAcceptedTermsOfServices.Clear();
    public void SetRequestAccountDeletion() => rightToBeForgottenShowState = RtbfState.REQUESTED;
    public void SetUserDeletionConfirmedByServer() => rightToBeForgottenShowState = RtbfState.DELETION_CONFIRMED;
    public void SetUserDeletionConfirmedByPlayer() => rightToBeForgottenConfirmedByPlayer = true;
    public bool IsUserDeletionConfirmedByPlayer() => rightToBeForgottenConfirmedByPlayer;
    public RtbfState? GetRightToBeForgottenState() => rightToBeForgottenShowState;
    public void CancelAccountRequestToBeForgotten() => (rightToBeForgottenShowState, rightToBeForgottenConfirmedByPlayer) = (null, false);

    public void Reset()
    {
        ResetTermsOfService();
        CancelAccountRequestToBeForgotten();
        // Without this, the next read would carry the old number over into the emptied dictionary.
        highestAcceptedTermsOfService = 0;
    }

    /// <summary>
    /// TryAdd leaves an existing entry alone, so a number that was set directly wins over the old
    /// field, and running this again changes nothing.
    /// </summary>
    private void MigrateOldTermsOfServiceIfNecessary() =>
        highestAcceptedTermsOfServices.TryAdd(TermsOfServiceType.RegularTermsOfService, highestAcceptedTermsOfService);
}
