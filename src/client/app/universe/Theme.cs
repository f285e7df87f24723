// This is a separate namespace, because the theme of the screens has the same name.
namespace KalnClient.Boards;

public enum Theme { desert = 0, temperate = 1, arctic = 2, voyamere = 3, mars = 4 }
