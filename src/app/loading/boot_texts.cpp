#include "app/loading/boot_texts.h"

namespace game {

const BootTexts& BootTexts::For(SystemLanguage language) {
    static const std::pair<SystemLanguage, BootTexts> texts[] = {
        {SystemLanguage::English,
            {"LOADING", "Error",
                "The date/time of your device might be wrong, please check your system settings. If you choose to continue, you may "
                "experience some issues with the download services.",
                "CONTINUE", "Incorrect time", "Your device time does not match the server time. Please adjust it to play.", "Continue"}},
        {SystemLanguage::Italian,
            {"CARICAMENTO", "Errore",
                "La data/ora del tuo dispositivo sembra essere errata, controlla le impostazioni di data/ora del dispositivo. Alcuni "
                "servizi di download potrebbero avere alcuni problemi se si sceglie di continuare.",
                "PROSEGUI", "Orario errato", "L'orario del tuo dispositivo non corrisponde all'orario del server. Modificalo per giocare.",
                "Continua"}},
        {SystemLanguage::French,
            {"CHARGEMENT", "Erreur",
                "La date et l'heure de votre appareil sont peut-être erronées, veuillez vérifier les paramètres du système. Si vous "
                "choisissez néanmoins de continuer, il se peut que vous rencontriez des problèmes avec les services de téléchargement.",
                "CONTINUER", "Heure incorrecte",
                "L'heure de votre appareil ne correspond pas à l'heure du serveur. Veuillez l'ajuster pour jouer.", "Continuer"}},
        {SystemLanguage::German,
            {"LADEVORGANG", "Fehler",
                "Datum und Uhrzeit könnten auf Ihrem Gerät falsch eingestellt sein. Bitte überprüfen Sie Ihre Systemeinstellungen. Wenn "
                "Sie fortfahren, kann das zu Probleme beim Herunterladen führen.",
                "WEITERMACHEN", "Falsche Uhrzeit",
                "Ihre Gerätezeit stimmt nicht mit der Serverzeit überein. Bitte passen Sie sie an, um zu spielen.", "Weiter"}},
        {SystemLanguage::Spanish,
            {"CARGANDO", "Error",
                "La fecha/hora de tu dispositivo podrían ser incorrectos. Comprueba los ajustes del sistema. Si continúas, algunos "
                "servicios de descarga podrían verse afectados.",
                "Continuar", "Hora incorrecta", "La hora de tu dispositivo no coincide con la del servidor. Ajústala para jugar.",
                "Continuar"}},
        {SystemLanguage::Portuguese,
            {"CARREGANDO", "Erro",
                "A data/hora do seu dispositivo pode estar errada. Verifique as configurações do seu sistema. Você pode ter alguns "
                "problemas com os serviços de download se decidir continuar.",
                "Continuar", "Hora incorreta", "A hora do seu dispositivo não corresponde à hora do servidor. Ajuste-a para jogar.",
                "Continuar"}},
        {SystemLanguage::Turkish,
            {"YÜKLENİYOR", "Hata",
                "Cihazınızın tarihi/saati yanlış olabilir, lütfen sistem ayarlarınızı kontrol edin. Devam etmeyi seçerseniz indirme "
                "hizmetleriyle ilgili sorunlar yaşayabilirsiniz.",
                "Devam Et", "Yanlış saat", "Cihaz saatiniz sunucu saatiyle eşleşmiyor. Oynamak için lütfen ayarlayın.", "Devam"}},
        {SystemLanguage::Russian,
            {"ЗАГРУЗКА", "Ошибка",
                "На вашем устройстве неверно установлены дата или время. Пожалуйста, проверьте системные настройки. Если вы продолжите, "
                "могут возникнуть проблемы с сервисами загрузки.",
                "Продолжить", "Неверное время", "Время на вашем устройстве не совпадает с временем сервера. Настройте его для игры.",
                "Продолжить"}},
        {SystemLanguage::Japanese,
            {"ロード中", "エラー",
                "お使いのデバイスの日時に誤りがある可能性があります。デバイスのシステム設定をご確認ください。このまま続けると、ダウンロード"
                "時になんらかの問題が発生する可能性があります。",
                "続行", "時刻が正しくありません", "デバイスの時刻がサーバーの時刻と一致しません。プレイするには調整してください。",
                "続行"}},
        {SystemLanguage::Korean,
            {"불러오는 중", "오류",
                "기기의 날짜/시간이 틀릴 수 있습니다. 시스템 설정을 확인하십시오. 계속을 선택하면 다운로드 서비스에 문제가 발생할 수 "
                "있습니다.",
                "계속", "잘못된 시간", "기기 시간이 서버 시간과 일치하지 않습니다. 플레이하려면 조정해 주세요.", "계속"}},
        {SystemLanguage::Chinese,
            {"載入中", "錯誤", "裝置的日期／時間可能有誤，請檢查你的系統設定。若選擇繼續，使用下載服務時可能會遇到問題。", "繼續",
                "时间不正确", "您的设备时间与服务器时间不匹配，请调整后继续游戏。", "继续"}},
    };
    if (language == SystemLanguage::ChineseSimplified || language == SystemLanguage::ChineseTraditional) language = SystemLanguage::Chinese;
    for (auto& [known, text] : texts) if (known == language) return text;
    return texts[0].second;
}

}  // namespace game
