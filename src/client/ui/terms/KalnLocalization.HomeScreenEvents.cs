using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class HomeScreenEvents
    {
        public static void Name(Localize label, string theme) => label.Show(GetNameTerm(theme));
        public static string GetNameTerm(string theme) => $"HomeScreenEvents/HomeScreenEvent_{theme}_Name";
        public static void Timer(Localize label, string formattedTime) => label.Show("HomeScreenEvents/HomeScreenEvent_Timer", ("TIME", formattedTime));
        public static void Teaser(Localize label, string formattedTime) => label.Show("HomeScreenEvents/HomeScreenEvent_Teaser", ("TIME", formattedTime));
        public static void Inbox_HomeScreenEvent_EndConversion_Sender(Localize label, string theme) =>
            label.Show("Inbox/Inbox_HomeScreenEvent_EndConversion_Sender", ("HSE_NAME", GetNameTerm(theme)));
        public static void Inbox_HomeScreenEvent_EndConversion_Title(Localize label, string theme) =>
            label.Show("Inbox/Inbox_HomeScreenEvent_EndConversion_Title", ("HSE_NAME", GetNameTerm(theme)));
    }
}
