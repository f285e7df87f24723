/*
 * Turns the outcome of linking a player's account into a named tracking event and hands it to
 * ITracking. GraphAction converts the enum value with ToConfigString, which looks up the name by
 * position in an array, and adds the hashed player ID if there is one. The enum's numbers and the
 * order of that array therefore belong together and must change together.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>The results of linking the player's account with an identity.</summary>
public enum GraphTrackingEvent
{
    GoogleAuthenticated = 0, GoogleAuthenticationFailed = 1, GoogleAuthCode = 2, GoogleAuthCodeFailed = 3, GoogleConnected = 4, GoogleConnectedSwitch = 5, GoogleConnectCancelledSwitch = 6,
    GoogleConnectFailed = 7, GoogleDisconnected = 8, GameCenterAuthenticated = 9, GameCenterAuthenticationFailed = 10, GameCenterConnected = 11, GameCenterConnectedSwitch = 12,
    GameCenterConnectCancelledSwitch = 13, GameCenterConnectFailed = 14, GameCenterDisconnected = 15, VellIdAuthenticated = 16, VellIdAuthenticationFailed = 17, VellIdConnected = 18,
    VellIdConnectedSwitch = 19, VellIdConnectCancelledSwitch = 20, VellIdConnectFailed = 21, VellIdDisconnected = 22, VellIdLogin = 23, VellIdLoginFailed = 24,
    CodeTransferConnectLinkAvailable = 25, CodeTransferConnectedSwitch = 26, CodeTransferConnectCancelledSwitch = 27, CodeTransferConnectFailed = 28,
}

public static class GraphTrackingEventExtensions
{
    /// <summary>
    /// Indexed by the enum's number, so the order must match it: GoogleAuthCode = 2 finds
    /// "google_server_auth_code". Some names differ from the members' names, so they can't be
    /// derived from them.
    /// </summary>
    private static readonly string[] _names =
    [
        "google_authenticated", "google_authentication_failed", "google_server_auth_code", "google_server_auth_code_failed", "google_connected", "google_connected_switched",
        "google_connect_cancelled_switch", "google_connect_failed", "google_disconnected", "game_center_authenticated", "game_center_authentication_failed", "game_center_connected",
        "game_center_connected_switched", "game_center_connect_cancelled_switch", "game_center_connect_failed", "game_center_disconnected", "vell_id_authenticated",
        "vell_id_authentication_failed", "vell_id_connected", "vell_id_connected_switched", "vell_id_connect_cancelled_switch", "vell_id_connect_failed", "vell_id_disconnected", "vell_id_login",
        "vell_id_login_failed", "transfer_code_connect_link_available", "transfer_code_connect_switched", "transfer_code_connect_cancelled_switch", "transfer_code_connect_failed",
    ];

    /// <summary>
    /// The cast turns a negative number into a huge one, so a single comparison covers both ends:
    /// -1 and 29 both give "Unknown" instead of an exception.
    /// </summary>
    public static string ToConfigString(this GraphTrackingEvent it) => (uint)it < _names.Length ? _names[(int)it] : "Unknown";
}

/// <summary>
/// An empty player ID counts as none, so null is sent rather than the hash of an empty text.
/// </summary>
public sealed class SocialTracker(ITracking tracking)
{
    /// <param name="playerId">The player's ID at the other service. Only its hash is sent, because the ID identifies him.</param>
    public void GraphAction(GraphTrackingEvent it, string? playerId = null) =>
        tracking.GraphAction(it.ToConfigString(), string.IsNullOrEmpty(playerId) ? null : $"{TrackingHash.GetHashForTracking(playerId)}");
}
