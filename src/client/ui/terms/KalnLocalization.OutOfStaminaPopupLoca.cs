using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class OutOfStaminaPopupLoca
    {
        public static void OutOfTokensFlyout(Localize label) => label.Show("UI/OutOfStaminaPopup_Flyout_OutOfTokens");
    }
}
