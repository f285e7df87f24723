using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class ResourceCrafting
    {
        public static void WhereToFind_Title(Localize label) => label.Show("UI/WhereToFind_Forge_Title");
        public static void WhereToFind_Description(Localize label) => label.Show("UI/WhereToFind_Forge_Description");
        public static void WhereToFind_ItemBurning_Title(Localize label) => label.Show("UI/WhereToFind_ItemBurning_Title");
        public static void WhereToFind_ItemBurning_Description(Localize label) => label.Show("UI/WhereToFind_ItemBurning_Description");
    }
}
