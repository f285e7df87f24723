/*
 * Tells the player why the client must be updated, with or without a version number.
 */
using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class ForceUpdate
    {
        /// <param name="version">The version; null when the server has not named it.</param>
        public static void Reason(Localize label, ForceUpdateReason reason, string? version)
        {
            // An undeclared reason leaves the label untouched.
            if (!Enum.IsDefined(reason)) return;
            var term = reason == ForceUpdateReason.OtherDevice ? "UI/UI_Message_UpdateClient_Text_OtherDevice" : "UI/UI_Message_UpdateClient_Text";
            // An empty version counts as missing, so no sentence has a gap.
            if (string.IsNullOrEmpty(version)) label.Show(term + "_NoVersion");
            else label.Show(term, ("VERSION", version));
        }
    }
}
