namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Validation
    {
        /// <summary>
        /// The characters for names of players and guilds. They are those of the game's fonts, so that names look the same everywhere, without marks that change the surrounding text.
        /// </summary>
        public static UnicodeRangeSelection AllowedPlayerAndGuildNamesUnicodeRangeSelection => field ??= Select(
            new("Basic Latin", 0x20, 0x7E), new("Latin-1 Supplement", 0xA1, 0xFF), new("Latin Extended-A", 0x100, 0x17F), new("Greek", 0x386, 0x3CE), new("Cyrillic", 0x400, 0x45F),
            new("Hiragana", 0x3041, 0x3094), new("Katakana", 0x30A1, 0x30F6), new("Katakana Marks", 0x30FB, 0x30FE), new("CJK Unified Ideographs", 0x4E00, 0x9FA5), new("Hangul Syllables", 0xAC00, 0xD7A3));

        private static UnicodeRangeSelection Select(params UnicodeRangeSelection.SerializedRange[] ranges)
        {
            UnicodeRangeSelection all = new() { latinCategory = ranges[0].category };
            all.SetRanges([.. ranges]);
            foreach (var it in all.selection) it.selected = true;
            return all;
        }
    }
}
