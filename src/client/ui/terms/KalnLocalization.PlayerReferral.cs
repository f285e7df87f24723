using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class PlayerReferral
    {
        public static void Inbox_Milestone_Title(Localize label, string milestoneType, string userName) =>
            label.Show($"UI/PlayerReferral_Inbox_{milestoneType}_Title", ("USER_NAME", userName));
        public static void Inbox_Milestone_Body(Localize label, string milestoneType) => label.Show($"UI/PlayerReferral_Inbox_{milestoneType}_Body");
        public static void Inbox_Sender(Localize label) => label.Show("UI/PlayerReferral_Inbox_Sender");
    }
}
