using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Flyouts
    {
        public static void NoActionsLeft(Localize label) => label.Show("UI/BattleFlyout_NoActionsLeft");
        public static void OutOfRange(Localize label) => label.Show("UI/BattleFlyout_OutOfRange");
        public static void BattleFlyout_Deepstrike_PowerUp(Localize label) => label.Show("UI/BattleFlyout_Deepstrike_PowerUp");
        public static void NoTargetsInRange(Localize label) => label.Show("UI/BattleFlyout_NoTargetsInRange");
        public static void EnemyTurn(Localize label) => label.Show("UI/BattleFlyout_EnemyTurn");
        public static void CriticalAttack(Localize label) => label.Show("UI/BattleFlyout_Crit");
        public static void Fled(Localize label) => label.Show("UI/BattleFlyout_Fled");
        public static void Executed(Localize label) => label.Show("UI/BattleFlyout_Executed");
        public static void Missed(Localize label) => label.Show("UI/BattleFlyout_Missed");
        public static void HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing(Localize label) => label.Show("UI/HeroDetailsScreen_ApplyXpBookButton_FlyoutBookMissing");
        public static void HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl(Localize label) => label.Show("UI/HeroDetailsScreen_ApplyXpBookButton_MaxXpLvl");
        public static void ComingSoon(Localize label) => label.Show("UI/ComingSoon");
        public static void ReferAFriendDisabled(Localize label) => label.Show("UI/ReferAFriend_Flyout_FeatureDisabled");
        public static void PowerUp(TriggeredAbilityType powerUp, Localize label) => label.Show($"UI/{powerUp}_Flyout");
        public static void StartBattleButton_MinUnitsNotReached_Flyout(Localize label, int minHeroesToBring) =>
            label.Show("UI/StartBattleButton_MinUnitsNotReached_Flyout", ("NEEDED", minHeroesToBring));
    }
}
