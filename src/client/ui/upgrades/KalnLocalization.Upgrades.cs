using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Ui
    {
        public static void Ingredient_Amount(Localize label, int owned, int needed) =>
            label.Show(owned < needed ? "UI/Ingredient_Amount_Missing" : "UI/Ingredient_Amount", ("AMOUNT", owned), ("NEEDED_AMOUNT", needed));
    }
}
