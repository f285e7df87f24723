using KalnMeta;

namespace KalnClient;

public enum ButtonColor { Green = 0, Red = 1, Turquoise = 2 }

public enum ButtonStyle { Normal = 0, GreyedOutButStillTappable = 1 }

public sealed partial class GenericMessagePopup
{
    public sealed class ButtonConfig
    {
        public KalnLocalization.LocalizeCallback? TextLocalize;
        public ButtonColor ButtonColor;
        public ButtonStyle ButtonStyle;
        public Cost? ButtonCost;
        public Action? OnButtonTapped;

        public sealed class Cost
        {
            public ResourceType ResourceType;
            public int ResourceAmount;
        }
    }
}
